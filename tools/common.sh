# shellcheck shell=bash disable=SC2034
# Read by run, test and .ci/run: what must be installed for what, and how to build.

packages_build=(
    g++ cmake ninja-build pkg-config # the compiler and its helpers
    libsdl2-dev libx11-dev           # window, input, sound
    libfreetype-dev                  # texts
    libavformat-dev libavcodec-dev libswscale-dev libswresample-dev libavutil-dev # films
    zlib1g-dev                       # packed files
    libsodium-dev                    # logins of the game server
    fonts-liberation xfonts-base     # the faces of the shell, and of its message boxes
)
packages_game=(
    librsvg2-bin # pictures of the sample game
)
packages_test=(
    ccache # a second worktree builds in seconds
    libgtest-dev libgmock-dev
    locales # a country that writes 0,5 is made from its parts
    xvfb xdotool # a screen for the tests that open a real window, and hands to use it
)
packages_bench=(
    libbenchmark-dev
    libpixman-1-dev # measured beside the shell's own drawing
)

fail()
{
    printf '%s\n' "$*" >&2
    exit 1
}

# Installs those of the given packages that are missing. Without Debian's tools, CMake tells what it cannot find.
install_packages()
{
    command -v dpkg-query > /dev/null || return 0
    local there package missing=() admin=()
    there=" $(dpkg-query -W -f '${db:Status-Status}:${Package} ' "$@" 2> /dev/null || true)"
    for package; do
        [[ $there == *" installed:$package "* ]] || missing+=("$package")
    done
    [ ${#missing[@]} -gt 0 ] || return 0

    if [ "$(id -u)" != 0 ]; then
        command -v sudo > /dev/null || fail "Missing here: ${missing[*]}. Ask an administrator to install these packages."
        admin=(sudo)
    fi
    echo "Installing ${missing[*]}"
    local apt=("${admin[@]}" env DEBIAN_FRONTEND=noninteractive apt-get -q -o DPkg::Lock::Timeout=300)
    { "${apt[@]}" update && "${apt[@]}" install -y --no-install-recommends "${missing[@]}"; } > /dev/null ||
        fail "Could not install ${missing[*]}: see above. Everything else is as it was."
}

# How much runs at a time: JOBS, else one compiler for each processor, with 2 GiB of memory for each.
jobs()
{
    [ -z "${JOBS-}" ] || { echo "$JOBS" && return; }
    local kib most
    read -r _ kib _ < /proc/meminfo
    most=$((kib / 2000000 + 1))
    echo $((most < $(nproc) ? most : $(nproc)))
}

# build PRESET TARGET...
build()
{
    local preset=$1 quiet=()
    shift
    [ -t 1 ] || quiet=(-- --quiet)
    if [ ! -f "build/$preset/build.ninja" ]; then
        cmake --preset "$preset" > /dev/null || fail "The build could not be prepared: see above."
    fi
    cmake --build "build/$preset" -j "$(jobs)" --target "$@" "${quiet[@]}" || fail "The build stopped: see above."
}
