# Shared by play and check, which start at the project's root.
set -euo pipefail
# The preset names the compiler, and its other tools have the same version.
clang=$(sed -n 's/.*clang++-\([0-9]*\).*/\1/p' CMakePresets.json)
export ASAN_SYMBOLIZER_PATH=/usr/lib/llvm-$clang/bin/llvm-symbolizer

fail() {
    echo "$*" >&2
    exit 1
}

# Else the owner could neither build nor play here afterwards. A number without a name is nobody who could, such as in a
# container.
checkout_of=$(stat -c %U .)
[[ $EUID != 0 || $checkout_of == root || $checkout_of == UNKNOWN ]] ||
    fail "This folder belongs to $checkout_of. Start this as $checkout_of, without sudo: it says when it needs root."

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

list_packages() { sed "s/CLANG/$clang/" packages.txt; }

# One package of each line is enough.
install_packages() {
    local missing in_the_way root=()
    type dpkg-query apt-get &>/dev/null || fail "The game builds on Debian 12 and 13 only, and this system has no apt-get."
    missing=$(dpkg-query -W -f '${db:Status-Status} | ${Package}\n' | awk -F' [|] ' '
        NR == FNR { if ($1 == "installed") found[$2]; next }
        { for (i = 1; i <= NF; ++i) if ($i in found) next; print $1 }' - <(list_packages))
    [[ $missing ]] || return 0
    if ((EUID != 0)); then
        # With a password of its own for root, Debian lets nobody use sudo.
        type sudo >/dev/null 2>&1 && sudo true ||
            fail "The game needs Debian packages, which you can't install with sudo. This line does it as root;" \
            "then start again as yourself:"$'\n'"su - -c 'apt-get update; apt-get install --no-install-recommends" $missing"'"
        root=(sudo)
    fi
    echo "Installing" $missing
    # The lock lets several first builds on one machine wait for each other. Of several sources of packages, one may be
    # out of reach without being needed.
    quietly "${root[@]}" flock /var/cache/apt sh -c '
        export DEBIAN_FRONTEND=noninteractive
        apt-get update -qq
        apt-get install -qq -y --no-remove --no-install-recommends -o DPkg::Lock::Timeout=600 "$@"' \
        sh $missing && return
    in_the_way=$(apt-get install --simulate --no-install-recommends $missing 2>/dev/null | awk '/^Remv/ { print $2 }') || true
    [[ $in_the_way ]] || fail "The packages could not be installed. Mend what is said above, and start this again."
    fail "Nothing was installed, because these packages are in the way:" $in_the_way$'\n'"If you can do without them," \
        "remove them and start this again: sudo apt-get remove" $in_the_way
}

# ninja KIND TARGET...: shows progress on a terminal, else only what failed, without the long command lines.
run_ninja() {
    local kind=$1 limit
    shift
    # Several builds share the machine. The load also counts the steps of this one and tests that run beside it, so a low
    # limit would leave cores idle or let a build starve. Where even this one does, a number of jobs is set in its place.
    limit=(-l $(($(nproc) * 4)))
    [[ ! ${CMAKE_BUILD_PARALLEL_LEVEL-} ]] || limit=(-j "$CMAKE_BUILD_PARALLEL_LEVEL")
    if [[ -t 1 ]]; then
        ninja -C "build/$kind" "${limit[@]}" "$@"
    else
        ninja --quiet -C "build/$kind" "${limit[@]}" "$@" 2>&1 |
            sed -E '/^(: && |cd |.*env CCACHE_|\/usr\/bin\/env |ninja: no work)/d; s#(^|[ (])\.\./\.\./#\1#g'
    fi
}

# configure KIND: afterwards the lists of tests and benchmarks in build/KIND are up to date.
configure() {
    local future
    mkdir -p build
    [[ ! -e build/$1.lock || -w build/$1.lock ]] ||
        fail "Others have built here, such as root. Take the folder back, as root: chown -R $(id -un) '$PWD'"
    install_packages
    # What was built while the clock was ahead would seem newer than all later changes. For precompiled headers and
    # messages Ninja goes by the date in its log, unless they are gone.
    mkdir -p content/bundles
    find build -type f \( -path '*/pch/*' -o -path '*/generated/*' \) -newermt '5 seconds' -delete 2>/dev/null || true
    find build content/bundles -type f -newermt '5 seconds' -exec touch -c -d 2000-01-01 {} + 2>/dev/null || true
    # Such files would make CMake run again and again.
    future=$(find . \( -path ./.git -o -path ./build -o -path ./content/bundles \) -prune \
        -o -newermt '5 seconds' -print -quit)
    [[ ! $future ]] || fail "$future is newer than the clock, which says $(date '+%F %R'). Set the clock, or else run:" \
        "find . -newermt now -exec touch {} +"
    exec {build_lock}>"build/$1.lock"
    wait_for_lock "$build_lock" build
    local cache=build/$1/CMakeCache.txt headers=build/$1/headers.txt begun=build/$1/begun installed outdated=
    installed=$(dpkg-query -W $(list_packages | grep -oE '[^ ]+-dev') "clang-$clang" libc6-dev 'libstdc++-*-dev' \
        linux-libc-dev 2>/dev/null) || true
    # In a copied or renamed checkout it would build the sources of the original.
    [[ ! -f $cache || $(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$cache") -ef . ]] ||
        outdated="this folder was moved or copied"
    # Precompiled headers don't notice that others were installed, because these keep the dates of their packages.
    [[ ! -f $headers || $(<"$headers") == "$installed" ]] || outdated="Debian packages have changed"
    # A loss of power leaves what was written last empty, and Ninja takes it for built.
    [[ ! -f $begun || $(<"$begun") == $(</proc/sys/kernel/random/boot_id) ]] ||
        outdated="the last one had not ended when the machine went off"
    if [[ $outdated ]]; then
        echo "All is built anew, because $outdated."
        rm -r "build/$1"
    fi
    mkdir -p "build/$1"
    # A full disk leaves it empty, which must not cost what is built.
    cat /proc/sys/kernel/random/boot_id 2>/dev/null >"$begun" || rm -f "$begun"
    # Also when it fails or is broken off.
    trap "end_build $1" EXIT
    if [[ ! -f build/$1/build.ninja ]]; then
        quietly cmake --preset "$1" || fail "The build could not be set up."
        # CMake doesn't notice that the disk is full.
        [[ -f build/$1/build.ninja ]] ||
            fail "The build could not be set up. The disk has only $(df -h --output=avail build | tail -1 | xargs) left."
    fi
    # On a full disk it would be left empty, and the next start would build all anew.
    [[ -f $headers ]] || { echo "$installed" >"$headers.new" && mv "$headers.new" "$headers"; }
    quietly run_ninja "$1" build.ninja || fail "The build could not be set up."
    # Objects of sources that are gone.
    if [[ build/$1/build.ninja -nt build/$1/cleaned ]]; then
        quietly ninja -C "build/$1" -t cleandead || fail "Old files of the build could not be removed."
        touch "build/$1/cleaned"
    fi
}

# A loss of power soon after this would leave half a program.
end_build() {
    [[ ! build/$1/.ninja_log -nt build/$1.lock ]] || sync -f "build/$1"
    rm -f "build/$1/begun"
}

# build KIND TARGET...
build() {
    local start=$SECONDS kind=$1
    run_ninja "$@" || fail "The $kind build failed after $((SECONDS - start)) s."
    end_build "$kind"
    trap - EXIT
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
    refresh "$kind" configuration content/GameConfiguration build_content || status=1
    for platform in "${@:2}"; do
        refresh "$kind" "$platform" "$sources" pack_content --platform "$platform" || status=1
    done
    exit $status
)
