# Tests are found by pattern, one program a room, so that a room is tested without what lies above it.
find_package(GTest REQUIRED)
enable_testing()

function(room_tests name)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${name}/*.cpp)
    if(NOT sources)
        return()
    endif()
    add_executable(test_${name} ${sources} ${CMAKE_SOURCE_DIR}/tests/main.cpp)
    target_include_directories(test_${name} PRIVATE ${CMAKE_SOURCE_DIR})
    target_compile_definitions(test_${name} PRIVATE SOURCE_FOLDER="${CMAKE_SOURCE_DIR}")
    target_link_libraries(test_${name} PRIVATE ${ARGN} GTest::gtest)
    add_test(NAME ${name} COMMAND test_${name} --gtest_brief=1)
endfunction()

room_tests(base base)
room_tests(platform platform base)
room_tests(rules rules base)
