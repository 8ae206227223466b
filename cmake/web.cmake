# The libraries of the browser's game, under the names that the desktop's packages have. None needs to be configured:
# each brings settings that fit.
enable_language(C)
execute_process(COMMAND ${CMAKE_SOURCE_DIR}/web/sources OUTPUT_VARIABLE WEB_SOURCES OUTPUT_STRIP_TRAILING_WHITESPACE
                COMMAND_ERROR_IS_FATAL ANY)

# The header behind the precompiled one goes unnamed: the compiler doesn't need it, and the cache would miss elsewhere.
set(CMAKE_C_COMPILER_LAUNCHER ${CMAKE_CXX_COMPILER_LAUNCHER})
set(CMAKE_CXX_COMPILE_OPTIONS_USE_PCH -Xclang -include-pch -Xclang <PCH_FILE>)

# web_library(PACKAGE FOLDER PATTERN...): all C files that match.
function(web_library package folder)
    list(TRANSFORM ARGN PREPEND ${WEB_SOURCES}/${folder}/)
    file(GLOB sources ${ARGN})
    if(NOT sources)
        message(FATAL_ERROR "${folder} has no sources in '${WEB_SOURCES}'")
    endif()
    string(TOLOWER ${package} target)
    add_library(web_${target} STATIC ${sources})
    add_library(PkgConfig::${package} ALIAS web_${target})
    target_compile_options(web_${target} PRIVATE -O2 -w)
    target_include_directories(web_${target} SYSTEM PUBLIC ${WEB_SOURCES}/${folder})
endfunction()

# Their names for a folder of headers that lies deeper.
function(web_headers package)
    string(TOLOWER ${package} target)
    list(TRANSFORM ARGN PREPEND ${WEB_SOURCES}/)
    target_include_directories(web_${target} SYSTEM PUBLIC ${ARGN})
endfunction()

web_library(UTF8PROC utf8proc utf8proc.c)
target_compile_definitions(web_utf8proc PUBLIC UTF8PROC_STATIC)

web_library(ZLIB zlib adler32.c compress.c crc32.c deflate.c inf*.c trees.c uncompr.c zutil.c)

web_library(PNG libpng1.6 png.c png[e-w]*.c)
configure_file(${WEB_SOURCES}/libpng1.6/scripts/pnglibconf.h.prebuilt ${CMAKE_BINARY_DIR}/png/pnglibconf.h COPYONLY)
target_include_directories(web_png PUBLIC ${CMAKE_BINARY_DIR}/png)
target_link_libraries(web_png PRIVATE web_zlib)

web_library(WEBP libwebp src/dec/*.c src/dsp/*.c src/enc/*.c src/utils/*.c sharpyuv/*.c)
web_headers(WEBP libwebp/src)

set(parts autofit/autofit base/ftbase base/ftbbox base/ftbitmap base/ftdebug base/ftglyph base/ftinit base/ftmm
    base/ftstroke base/ftsynth base/ftsystem bdf/bdf cff/cff cid/type1cid gzip/ftgzip lzw/ftlzw pcf/pcf pfr/pfr
    psaux/psaux pshinter/pshinter psnames/psnames raster/raster sdf/sdf sfnt/sfnt smooth/smooth svg/svg
    truetype/truetype type1/type1 type42/type42 winfonts/winfnt)
list(TRANSFORM parts REPLACE "(.+)" "src/\\1.c")
web_library(FREETYPE freetype ${parts})
target_compile_definitions(web_freetype PRIVATE FT2_BUILD_LIBRARY FT_CONFIG_OPTION_SYSTEM_ZLIB)
target_link_libraries(web_freetype PRIVATE web_zlib)
web_headers(FREETYPE freetype/include)

web_library(HARFBUZZ harfbuzz src/harfbuzz.cc)
web_headers(HARFBUZZ harfbuzz/src)

set(parts . atomic audio audio/disk audio/dummy audio/emscripten cpuinfo dynapi events file filesystem/emscripten haptic
    haptic/dummy hidapi joystick joystick/emscripten joystick/virtual libm loadso/dlopen locale locale/emscripten misc
    misc/emscripten power power/emscripten render render/opengles2 render/software sensor sensor/dummy stdlib thread
    thread/generic timer timer/unix video video/dummy video/emscripten video/yuv2rgb)
list(TRANSFORM parts REPLACE "(.+)" "src/\\1/*.c")
web_library(SDL2 libsdl2 ${parts})
web_headers(SDL2 libsdl2/include)

# The browser itself draws, plays, reads sound files and calls servers, and these two are headers only.
foreach(package GLES OPENAL SNDFILE CURL)
    add_library(web_${package} INTERFACE)
    add_library(PkgConfig::${package} ALIAS web_${package})
endforeach()
file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/include)
foreach(headers glm rapidjson)
    file(CREATE_LINK /usr/include/${headers} ${CMAKE_BINARY_DIR}/include/${headers} SYMBOLIC)
endforeach()
include_directories(SYSTEM ${CMAKE_BINARY_DIR}/include)

# What Emscripten adds. The page takes the files of the game apart and keeps the saved ones; see web/.
set(CMAKE_EXECUTABLE_SUFFIX .js)
add_link_options(-sENVIRONMENT=web -sMIN_WEBGL_VERSION=2 -sMAX_WEBGL_VERSION=2 -lopenal
                 -sFORCE_FILESYSTEM=1 -lidbfs.js -sEXPORTED_RUNTIME_METHODS=ccall
                 -sINITIAL_MEMORY=128MB -sALLOW_MEMORY_GROWTH=1 -sTOTAL_STACK=2MB)
