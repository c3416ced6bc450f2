# Shared by ./play and ./test: installs what is missing and builds. Says in one line what is wrong.
fail() { echo "glimmerton: $*" >&2; exit 1; }

install_packages() {
  local missing=()
  local package
  for package in $(cat packages.txt); do
    [ "$(dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null)" = installed ] || missing+=("$package")
  done
  [ ${#missing[@]} -eq 0 ] && return
  command -v apt-get >/dev/null || fail "these Debian packages are needed: ${missing[*]}"
  local root=()
  if [ "$(id -u)" != 0 ]; then
    sudo -n true 2>/dev/null || [ -t 0 ] || fail "not allowed to install packages; as root: apt-get install ${missing[*]}"
    root=(sudo)
  fi
  local log
  log=$(mktemp)
  echo "Installing ${missing[*]}"
  { "${root[@]}" apt-get update && DEBIAN_FRONTEND=noninteractive "${root[@]}" apt-get install -y --no-install-recommends "${missing[@]}"; } \
    >"$log" 2>&1 || fail "packages could not be installed (no network?), see $log"
  rm "$log"
}

# build FOLDER "cmake options" targets...
build() {
  local folder=$1 options=$2
  shift 2
  mkdir -p "$folder"
  [ -f "$folder/build.ninja" ] || cmake -G Ninja -B "$folder" $options >"$folder/cmake.log" 2>&1 ||
    { cat "$folder/cmake.log" >&2; fail "the build could not be set up"; }
  ninja -C "$folder" "$@" || fail "the build failed"
}
