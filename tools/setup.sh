# Read by ./run and ./test: goes to the project's folder, installs what is missing, and builds a preset with `build NAME`.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."

install_missing() {
  local wanted missing
  wanted=$(grep -v '^#' tools/packages.txt | tr -s ' \n' '\n\n' | sed '/^$/d')
  missing=$(comm -23 <(sort -u <<<"$wanted") <(dpkg-query -W -f='${db:Status-Status} ${Package}\n' 2>/dev/null | sed -n 's/^installed //p' | sort -u))
  [ -n "$missing" ] || return 0
  if [ "$(id -u)" != 0 ] && ! command -v sudo >/dev/null; then
    echo "Packages are missing, and there is no sudo to install them with. Run this as root, then try again:"
    echo "apt-get update && apt-get install --no-install-recommends" $missing
    exit 1
  fi
  echo "Installing $(wc -w <<<"$missing") packages, which takes a minute or two:" $missing
  local root=()
  [ "$(id -u)" = 0 ] || root=(sudo)
  "${root[@]}" apt-get update -qq
  # shellcheck disable=SC2086  # one word for each package
  "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -qq -y --no-install-recommends $missing >/dev/null
}

# Tells how far ninja has come: on one line of a terminal, else a line for each tenth.
show_progress() {
  local line done all tenth shown=0
  while IFS= read -r line; do
    if [[ $line =~ ^\[([0-9]+)/([0-9]+)\] ]]; then
      done=${BASH_REMATCH[1]} all=${BASH_REMATCH[2]}
      tenth=$((done * 10 / all))
      if [ "$all" -lt 5 ]; then
        continue
      elif [[ $line == *"demo world"* ]]; then
        printf '%s\n' "$line"
      elif [ -t 1 ]; then
        printf '\r\033[KBuilding %d of %d\r' "$done" "$all"
      elif [ "$tenth" -gt "$shown" ]; then
        shown=$tenth
        echo "Building $done of $all"
      fi
    elif [[ $line != ninja:* && $line != "-- "* ]]; then
      printf '%s\n' "$line"
    fi
  done
}

# The folder of the project in which a build was set up; nothing for a new one.
set_up_in() {
  [ ! -f "build/$1/CMakeCache.txt" ] || sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "build/$1/CMakeCache.txt"
}

build() {   # build PRESET [target…]
  local preset=$1
  shift
  if [ ! -f "build/$preset/build.ninja" ]; then
    echo "Preparing the build \"$preset\". The first one also draws the demo world and makes its music."
    cmake --fresh --preset "$preset" >/dev/null
  elif ! [ "$(set_up_in "$preset")" -ef . ]; then
    echo "This folder was moved or copied: preparing the build \"$preset\" anew."
    cmake --fresh --preset "$preset" >/dev/null
  fi
  if ! ninja -C "build/$preset" "$@" 2>&1 | show_progress; then
    echo "The build of \"$preset\" failed."
    return 1
  fi
}

install_missing
