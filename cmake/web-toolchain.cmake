# Emscripten without its front for compiling: that one takes longer to start than most files take to compile. The
# flags are those that it passes on. Linking goes through it.
set(CMAKE_SYSTEM_NAME Generic)
set(EMSCRIPTEN TRUE)

set(CMAKE_C_COMPILER clang-14)
set(CMAKE_CXX_COMPILER clang++-14)
set(CMAKE_AR /usr/bin/llvm-ar-14)
set(CMAKE_RANLIB /usr/bin/llvm-ranlib-14)
set(CMAKE_TRY_COMPILE_TARGET_TYPE STATIC_LIBRARY)

set(CMAKE_C_FLAGS_INIT "--target=wasm32-unknown-emscripten --sysroot=/usr/share/emscripten/cache/sysroot \
-DEMSCRIPTEN -D__EMSCRIPTEN_major__=3 -D__EMSCRIPTEN_minor__=1 -D__EMSCRIPTEN_tiny__=6 -Dunix -D__unix -D__unix__ \
-D_LIBCPP_ABI_VERSION=2 -fignore-exceptions -fvisibility=default -fno-threadsafe-statics \
-mllvm -combiner-global-alias-analysis=false -mllvm -enable-emscripten-sjlj -mllvm -disable-lsr \
-Xclang -iwithsysroot/include/compat")
set(CMAKE_CXX_FLAGS_INIT "${CMAKE_C_FLAGS_INIT}")
set(CMAKE_CXX_LINK_EXECUTABLE "em++ <FLAGS> <LINK_FLAGS> <OBJECTS> -o <TARGET> <LINK_LIBRARIES>")

set(CMAKE_FIND_ROOT_PATH_MODE_PACKAGE ONLY)
