# The platform room: scene tree, layout, drawing, text, sound, window.
pkg_check_modules(SDL2 REQUIRED IMPORTED_TARGET sdl2)
pkg_check_modules(GLES REQUIRED IMPORTED_TARGET glesv2 egl)
pkg_check_modules(FREETYPE REQUIRED IMPORTED_TARGET freetype2)
pkg_check_modules(HARFBUZZ REQUIRED IMPORTED_TARGET harfbuzz)
pkg_check_modules(WEBP REQUIRED IMPORTED_TARGET libwebp)
pkg_check_modules(PNG REQUIRED IMPORTED_TARGET libpng)
pkg_check_modules(OPENAL REQUIRED IMPORTED_TARGET openal)
pkg_check_modules(SNDFILE REQUIRED IMPORTED_TARGET sndfile)

room(platform PkgConfig::SDL2 PkgConfig::GLES PkgConfig::FREETYPE PkgConfig::HARFBUZZ PkgConfig::WEBP PkgConfig::PNG
     PkgConfig::OPENAL PkgConfig::SNDFILE)
