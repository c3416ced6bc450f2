# Shared by ./play, ./serve and ./test: installs missing packages and builds. Reports an error in one line.
fail() { echo "glimmerton: $*" >&2; exit 1; }

install_packages() {
  local missing=()
  local package
  for package in $(cat packages.txt); do
    [ "$(dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null)" = installed ] || missing+=("$package")
  done
  [ ${#missing[@]} -eq 0 ] && return
  command -v apt-get >/dev/null || fail "please install these Debian packages: ${missing[*]}"
  local root=()
  if [ "$(id -u)" != 0 ]; then
    sudo -n true 2>/dev/null || { [ -t 0 ] && command -v sudo >/dev/null && sudo -vp "To install packages, enter the password of %p: "; } ||
      fail "$(id -un) may not install packages; run as root: apt-get update; apt-get install --no-install-recommends ${missing[*]}"
    root=(sudo)
  fi
  local log
  log=$(mktemp)
  echo "Installing ${missing[*]}"
  { "${root[@]}" apt-get update && DEBIAN_FRONTEND=noninteractive "${root[@]}" apt-get install -y --no-install-recommends "${missing[@]}"; } \
    >"$log" 2>&1 || fail "could not install packages: $(grep -m1 '^E:' "$log"); see $log"
  rm "$log"
}

# Prints the folder to build in. If it belongs to another user, this user gets one in ~/.cache.
folder_for() {
  mkdir -p "$PWD/$1" 2>/dev/null
  [ -z "$(find "$PWD/$1" -maxdepth 1 ! -writable 2>&1)" ] && echo "$PWD/$1" || echo ~/.cache/glimmerton"$PWD/$1"
}

# build FOLDER "cmake options" targets...; waits while another build uses the folder
build() {
  local folder=$1 options=$2
  shift 2
  mkdir -p "$folder" || fail "there is no folder to build in"
  {
    flock 9
    [ -f "$folder/build.ninja" ] || cmake -G Ninja -B "$folder" $options >"$folder/cmake.log" 2>&1 ||
      { cat "$folder/cmake.log" >&2; fail "could not configure the build"; }
    ninja -C "$folder" "$@" || fail "the build failed"
  } 9<"$folder"
}

# start "its name" PROGRAM arguments...: builds a program and runs it in place of the script, in the folder where that was called.
start() {
  local name=$1 program=$2 folder
  shift 2
  install_packages
  folder=$(folder_for build)
  echo "Building $name (the first time, this takes a few minutes)"
  build "$folder" "" "$program" content  # shows its progress
  cd "$from" && exec "$folder/$program" "$@"
}
