# What ./play and ./check share: installing what is missing, once, and building.

packages=(
    # to build
    g++ cmake ninja-build ccache mold pkg-config protobuf-compiler clang-format
    # what the game stands on
    libsdl2-dev libsdl2-image-dev libsdl2-ttf-dev libsdl2-mixer-dev libprotobuf-dev
    libcurl4-openssl-dev libarchive-dev libssl-dev libpugixml-dev libfmt-dev nlohmann-json3-dev
    # the stand-in server and the tests
    libsqlite3-dev libcpp-httplib-dev libgtest-dev libgmock-dev libbenchmark-dev
    # pictures, letters and sounds
    libcairo2-dev libmp3lame-dev libebur128-dev fonts-wqy-microhei libegl1 libgl1-mesa-dri libgles2
)

# A proxy may stand between here and the world, but not between the game and its server.
export no_proxy="127.0.0.1,${no_proxy:-${NO_PROXY:-}}"

say() { printf '\n\033[1m%s\033[0m\n' "$*"; }

as_root() {
    if [ "$(id -u)" = 0 ]; then env "$@"; else sudo env "$@"; fi
}

install_packages() {
    local missing=() package
    for package in "$@"; do
        [ "$(dpkg-query -Wf '${db:Status-Status}' "$package" 2>/dev/null)" = installed ] || missing+=("$package")
    done
    [ ${#missing[@]} = 0 ] && return
    say "Installing ${#missing[@]} Debian packages: ${missing[*]}"
    as_root apt-get update -qq
    as_root DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null
}

set_up() {
    install_packages "${packages[@]}"
    # The pictures and fonts that the game's art is made of.
    if [ ! node_modules/.package-lock.json -nt package-lock.json ]; then
        command -v npm >/dev/null || install_packages nodejs npm
        say "Fetching the pictures and fonts (package-lock.json)"
        npm ci --no-audit --no-fund --loglevel=error
        touch node_modules/.package-lock.json
    fi
}

# build PRESET TARGET...
build() {
    local preset=$1
    shift
    if [ ! -e "build/$preset/build.ninja" ]; then
        say "Preparing the build in build/$preset"
        cmake --preset "$preset" >/dev/null
    fi
    say "Building $*"
    ninja -C "build/$preset" "$@"
}

# serve GAME PORT FOLDER: starts the server of this game and sets $server to its process, $url to its address.
serve() {
    # Its only line says that it is there, and where. If it can't start, it has said why.
    exec {line}< <(exec "$1/gameserver" "$2" "$3")
    server=$!
    read -r _ url <&"$line" || exit 1
}
