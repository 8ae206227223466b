# The programs that make the pictures and sounds of the game, which itself needs none of them; see forge/README.md. They are
# built with everything else, so that whoever changes what they share with the game sees them break.
function(forge_program name)
    file(GLOB sources CONFIGURE_DEPENDS ${ARGN})
    add_executable(${name} ${sources})
    target_compile_definitions(${name} PRIVATE SOURCE_FOLDER="${CMAKE_SOURCE_DIR}")
    target_include_directories(${name} PRIVATE ${CMAKE_SOURCE_DIR})
endfunction()

forge_program(forge forge/*.cpp)
target_link_libraries(forge PRIVATE platform base)

forge_program(forge_land forge/land/*.cpp)
target_compile_options(forge_land PRIVATE -O3 -ffast-math)

# The plans of the buildings find this sketch before that of the game.
forge_program(forge_roofs forge/roofs/*.cpp src/screens/colony/art/BuildingPlans.cpp)
configure_file(forge/roofs/SolidSketch.h ${CMAKE_BINARY_DIR}/roofs/screens/colony/art/BuildingSketch.h COPYONLY)
target_include_directories(forge_roofs BEFORE PRIVATE ${CMAKE_BINARY_DIR}/roofs)
target_compile_options(forge_roofs PRIVATE -O3)
target_link_libraries(forge_roofs PRIVATE platform base)

foreach(program recipes voice check)
    forge_program(forge_${program} forge/sounds/${program}.cpp)
    target_link_libraries(forge_${program} PRIVATE PkgConfig::SNDFILE)
    target_compile_options(forge_${program} PRIVATE -Wno-missing-declarations)
endforeach()
