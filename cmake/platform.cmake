# The platform room: scene tree, layout, drawing, text, sound, window.
room(platform PkgConfig::SDL2 PkgConfig::GLES PkgConfig::FREETYPE PkgConfig::HARFBUZZ PkgConfig::WEBP PkgConfig::PNG
     PkgConfig::OPENAL PkgConfig::SNDFILE)
