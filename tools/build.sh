# Shared by play and check, which start at the project's root.
set -euo pipefail
export ASAN_SYMBOLIZER_PATH=/usr/lib/llvm-19/bin/llvm-symbolizer

fail() {
    echo "$*" >&2
    exit 1
}

# The reason of a failure is shown, not kept in a file: the disk may be full.
quietly() {
    local said
    said=$("$@" 2>&1) || {
        echo "$said" >&2
        return 1
    }
}

# wait_for_lock FD WHOSE
wait_for_lock() {
    flock --nonblock "$1" || {
        echo "Waiting for another $2 in this folder."
        flock "$1"
    }
}

# In packages.txt, one package of each line is enough.
install_packages() {
    local missing in_the_way root=()
    missing=$(dpkg-query -W -f '${db:Status-Status} | ${Package}\n' | awk -F' [|] ' '
        NR == FNR { if ($1 == "installed") found[$2]; next }
        { for (i = 1; i <= NF; ++i) if ($i in found) next; print $1 }' - packages.txt)
    [[ $missing ]] || return 0
    if ((EUID != 0)); then
        type sudo >/dev/null 2>&1 || fail "Debian packages are missing. Install them as root:" $missing
        root=(sudo)
    fi
    echo "Installing" $missing
    # The lock lets several first builds on one machine wait for each other.
    quietly "${root[@]}" flock /var/cache/apt sh -c '
        export DEBIAN_FRONTEND=noninteractive
        apt-get update -qq &&
            apt-get install -qq -y --no-remove --no-install-recommends -o DPkg::Lock::Timeout=600 "$@"' \
        sh $missing && return
    in_the_way=$(apt-get install --simulate --no-install-recommends $missing 2>/dev/null | awk '/^Remv/ { print $2 }') || true
    [[ $in_the_way ]] || fail "The packages could not be installed."
    fail "Nothing was installed, because these packages are in the way:" $in_the_way$'\n'"If you can do without them," \
        "remove them and start this again: sudo apt-get remove" $in_the_way
}

# ninja KIND TARGET...: shows progress on a terminal, else only what failed, without the long command lines.
run_ninja() {
    local kind=$1 load
    shift
    # Several builds share the machine. The load also counts the steps of this one and tests that run beside it, so a low
    # limit would leave cores idle or let a build starve.
    load=$(($(nproc) * 4))
    if [[ -t 1 ]]; then
        ninja -C "build/$kind" -l "$load" "$@"
    else
        ninja --quiet -C "build/$kind" -l "$load" "$@" 2>&1 |
            sed -E '/^(: && |cd |.*env CCACHE_|\/usr\/bin\/env |ninja: no work)/d; s#(^|[ (])\.\./\.\./#\1#g'
    fi
}

# configure KIND: afterwards the lists of tests and benchmarks in build/KIND are up to date.
configure() {
    mkdir -p build
    install_packages
    exec {build_lock}>"build/$1.lock"
    wait_for_lock "$build_lock" build
    # In a copied or renamed checkout it would build the sources of the original.
    local cache=build/$1/CMakeCache.txt
    if [[ -f $cache && ! $(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$cache") -ef . ]]; then
        rm -r "build/$1"
    fi
    if [[ ! -f build/$1/build.ninja ]]; then
        quietly cmake --preset "$1" || fail "The build could not be set up."
        # CMake doesn't notice that the disk is full.
        [[ -f build/$1/build.ninja ]] ||
            fail "The build could not be set up. The disk has only $(df -h --output=avail build | tail -1 | xargs) left."
    fi
    quietly run_ninja "$1" build.ninja || fail "The build could not be set up."
}

# build KIND TARGET...
build() {
    local start=$SECONDS kind=$1
    run_ninja "$@" || fail "The $kind build failed after $((SECONDS - start)) s."
    exec {build_lock}>&-
    echo "Built ($kind) in $((SECONDS - start)) s."
}

# refresh KIND NAME SOURCES TOOL...: runs a tool when one of its sources has changed since the last time.
refresh() {
    local stamp=content/bundles/$2.stamp sources=$3 tool=build/$1/bin/$4
    [[ ! -e $stamp || $(find $sources "$tool" -newer "$stamp" -print -quit) ]] || return 0
    touch "$stamp.new"
    quietly "$tool" "${@:5}" || return 1
    mv "$stamp.new" "$stamp"
}

# pack KIND PLATFORM...: the content, as far as it has changed. Fails on mistakes in it.
pack() (
    mkdir -p content/bundles
    exec 9>content/bundles/lock
    wait_for_lock 9 "packing of the content"
    local kind=$1 platform status=0 sources
    sources=$(find content -mindepth 1 -maxdepth 1 ! -name bundles ! -name game)
    refresh "$kind" configuration content/game build_content || status=1
    for platform in "${@:2}"; do
        refresh "$kind" "$platform" "$sources" pack_content --platform "$platform" || status=1
    done
    exit $status
)
