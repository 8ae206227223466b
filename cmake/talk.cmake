# What captains know of language, packed for the game; see src/rules/bots/PhraseIndex.h. It lies among the other data, so that
# every program of this tree finds it there.
set(talk ${CMAKE_SOURCE_DIR}/data/bots/talk)
file(GLOB phrases CONFIGURE_DEPENDS ${talk}/*.json)
add_executable(pack_talk forge/talk/main.cpp src/rules/bots/PhraseIndex.cpp src/rules/bots/PhrasePacker.cpp
               src/rules/bots/Speech.cpp src/rules/bots/Wording.cpp)
target_include_directories(pack_talk PRIVATE src)
target_link_libraries(pack_talk PRIVATE base)
target_precompile_headers(pack_talk REUSE_FROM base)
if(EMSCRIPTEN)
    target_link_options(pack_talk PRIVATE -sENVIRONMENT=node -sNODERAWFS=1 -sSINGLE_FILE=1)
    set(runner node)
endif()
add_custom_command(OUTPUT ${talk}.index DEPENDS pack_talk ${phrases} VERBATIM
                   COMMAND ${runner} $<TARGET_FILE:pack_talk> ${talk} ${talk}.index)
add_custom_target(talk DEPENDS ${talk}.index)
add_dependencies(rules talk)
