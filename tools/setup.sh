# Read by ./run and ./test: goes to the project's folder, installs what is missing, and builds a preset with `build NAME`.
set -euo pipefail
cd "$(dirname "${BASH_SOURCE[0]}")/.."

install_missing() {
  local wanted missing
  wanted=$(grep -v '^#' tools/packages.txt | tr -s ' \n' '\n\n' | sed '/^$/d')
  missing=$(comm -23 <(sort -u <<<"$wanted") <(dpkg-query -W -f='${db:Status-Status} ${Package}\n' 2>/dev/null | sed -n 's/^installed //p' | sort -u))
  [ -n "$missing" ] || return 0
  echo "Installing:" $missing
  local root=()
  [ "$(id -u)" = 0 ] || root=(sudo)
  "${root[@]}" apt-get update -qq
  # shellcheck disable=SC2086  # one word for each package
  "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -qq -y --no-install-recommends $missing >/dev/null
}

build() {   # build PRESET [target…]
  local preset=$1 log
  shift
  [ -f "build/$preset/build.ninja" ] || cmake --preset "$preset" >/dev/null
  log=$(mktemp)
  if ! ninja -C "build/$preset" "$@" >"$log" 2>&1; then
    grep -vE '^\[[0-9]+/[0-9]+\]' "$log" | head -n 200
    rm -f "$log"
    echo "The build of \"$preset\" failed."
    return 1
  fi
  rm -f "$log"
}

install_missing
