# What `play`, `check`, `bench` and `package` share: the packages, and a build in the folder of a preset.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."

FONT_PACKAGES=(fonts-inter fonts-play fonts-jetbrains-mono fonts-noto-cjk fonts-symbola)

PACKAGES=(
    cmake ninja-build ccache g++ pkg-config
    libsdl2-dev libgles-dev libegl-dev libgl1-mesa-dri libegl1 libgles2
    libfreetype-dev libharfbuzz-dev libutf8proc-dev libwebp-dev libpng-dev libglm-dev
    libopenal-dev libsndfile1-dev
    rapidjson-dev libcurl4-openssl-dev zlib1g-dev
    libgtest-dev glslang-tools
    "${FONT_PACKAGES[@]}"
)

# Reads stories aloud. The game does without.
SPEECH_PACKAGES=(speech-dispatcher speech-dispatcher-espeak-ng)

as_root() {
    if [ "$(id -u)" = 0 ]; then "$@"; else sudo "$@"; fi
}

# What the browser's game takes besides.
WEB_PACKAGES=(emscripten node-acorn nodejs dpkg-dev libharfbuzz-bin)

# install_packages PACKAGE...
install_packages() {
    local missing
    missing=$(comm -23 <(printf '%s\n' "$@" | sort) \
                       <(dpkg-query -W -f='${db:Status-Status} ${Package}\n' | sed -n 's/^installed //p' | sort -u))
    [ -n "$missing" ] || return 0

    echo "Installing what the game is built with:" $missing
    as_root apt-get update -q
    DEBIAN_FRONTEND=noninteractive as_root apt-get install -qy --no-install-recommends $missing
}

# build PRESET TARGET...
build() {
    local preset=$1
    shift
    [ -f "build/$preset/build.ninja" ] || cmake --preset "$preset"
    cmake --build --preset "$preset" --target "$@"
}

# All that a web server needs to offer the game, in build/web/site.
build_web() {
    install_packages "${WEB_PACKAGES[@]}"
    build web vantor-vessa
    node web/pack.js . build/web
}
