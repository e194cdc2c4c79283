# Sourced by ./run, ./test and ./screens: installs the packages that are missing and builds a preset.

# Through a link, too, the build files name the folder itself; with another name all would be compiled anew.
cd -P "$(dirname "${BASH_SOURCE[0]}")/.."

# For a script that takes no option but --help: its own head is the help.
refuse_options() {
  [[ ${1:-} == -* ]] || return 0
  sed -n '2,/^[^#]/s/^# //p' "$(basename "$0")"
  [ "$1" = --help ]
  exit
}

# in_turn FOLDER COMMAND...: waits for whoever runs a command in the same folder. Two scripts that start at once would
# spoil each other's build files, and a second apt-get fails.
in_turn() {
  mkdir -p "$1"
  {
    flock --nonblock 9 || { echo "Waiting for another script that works in $1" >&2; flock 9; }
    "${@:2}"
  } 9< "$1"
}

missing_packages() {
  local package
  for package in $(grep -v '^#' packages.txt); do
    dpkg-query -W -f '${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || echo "$package"
  done
}

install_packages() {
  [ -z "$(missing_packages)" ] || in_turn /var/lib/dpkg install_missing
}

# Another script may have installed them meanwhile.
install_missing() {
  local missing
  missing=$(missing_packages)
  [ -n "$missing" ] || return 0
  echo "Installing" $missing
  local root=()
  [ "$(id -u)" -eq 0 ] || root=(sudo)
  "${root[@]}" apt-get update -q
  "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -qy --no-install-recommends $missing
}

# configure PRESET [OPTION...]
configure() {
  local home
  home=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "build/$1/CMakeCache.txt" 2>/dev/null) || true
  # Copied or renamed with their folder, the build files would go on building the old one.
  if [ ! "$home" -ef . ]; then
    cmake --fresh --preset "$@"
  elif [ $# -gt 1 ] || [ ! -f "build/$1/build.ninja" ]; then
    cmake --preset "$@"
  fi
}

# Updated headers bear their makers' dates, by which what was precompiled from the old ones looks current; but the
# compiler refuses it.
forget_old_headers() {
  local headers
  headers=$(find /usr/include /usr/lib/llvm-19/lib/clang -type f -printf '%p %s %T@\n' | md5sum)
  if [ "$headers" != "$(cat "$1/headers.txt" 2>/dev/null)" ]; then
    rm -f "$1"/CMakeFiles/*/*.pch
    echo "$headers" > "$1/headers.txt"
  fi
}

# build PRESET [TARGET...]
build() {
  in_turn "build/$1" build_alone "$@"
}

build_alone() {
  local preset=$1
  shift
  configure "$preset"
  forget_old_headers "build/$preset"
  cmake --build "build/$preset" --target "${@:-all}"
}
