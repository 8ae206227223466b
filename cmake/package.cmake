# What players install: the program, the files it reads, and what menus show of it. `cmake --install` puts it into any
# folder, `./package` makes a Debian package.
set(GAME_FILES share/games/vantor-vessa)

# The same program finds the same files from its place in the build.
game(players ../${GAME_FILES})
set_target_properties(players PROPERTIES OUTPUT_NAME vantor-vessa RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/players)
file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/${GAME_FILES})
foreach(folder assets data i18n)
    file(CREATE_LINK ${CMAKE_SOURCE_DIR}/${folder} ${CMAKE_BINARY_DIR}/${GAME_FILES}/${folder} SYMBOLIC)
endforeach()
file(CREATE_LINK ${CMAKE_SOURCE_DIR}/linux/share/icons ${CMAKE_BINARY_DIR}/share/icons SYMBOLIC)

install(TARGETS players DESTINATION games)
install(DIRECTORY linux/share DESTINATION .)
install(DIRECTORY assets data i18n DESTINATION ${GAME_FILES} REGEX "\\.md$" EXCLUDE
        REGEX "data/bots/talk$" EXCLUDE)   # talk.index holds it already
install(CODE [[
    cmake_path(ABSOLUTE_PATH CMAKE_INSTALL_PREFIX OUTPUT_VARIABLE prefix)
    set(share $ENV{DESTDIR}${prefix}/share)
    execute_process(COMMAND gzip -9nf ${share}/man/man6/vantor-vessa.6 ${share}/doc/vantor-vessa/changelog)
    execute_process(COMMAND sed -i "s|^Exec=.*|Exec=${prefix}/games/vantor-vessa|"
                    ${share}/applications/vantor-vessa.desktop)   # menus don't look for programs everywhere
]])

set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS src/rules/core/Version.h)
file(STRINGS src/rules/core/Version.h version REGEX GAME_VERSION)
string(REGEX MATCH "[0-9.]+" CPACK_PACKAGE_VERSION ${version})
set(CPACK_GENERATOR DEB)
set(CPACK_SET_DESTDIR ON)
set(CPACK_INSTALL_PREFIX /usr)
set(CPACK_STRIP_FILES ON)
set(CPACK_PACKAGE_CONTACT "Vantor Vessa <crew@vantor-vessa.invalid>")   # there is no address yet
set(CPACK_DEBIAN_FILE_NAME DEB-DEFAULT)
set(CPACK_DEBIAN_PACKAGE_SECTION games)
set(CPACK_DEBIAN_PACKAGE_DESCRIPTION "space strategy game whose clock keeps running while it is closed
Lead a colony ship under an unknown sky: found colonies and build them cell
by cell, research, send out a fleet, deal with rivals, and find things
changed when you come back. In ten languages.")
include(CPack)
