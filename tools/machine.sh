# Functions that install missing packages and build the game. Source this file to use them.

# need PACKAGE...: Installs missing Debian packages. If that fails, prints a message and carries on.
need() {
  command -v apt-get >/dev/null || return 0
  local missing=() package
  for package in "$@"; do
    dpkg-query -W -f '${db:Status-Status}' "$package" 2>/dev/null | grep -qx installed || missing+=("$package")
  done
  [ ${#missing[@]} -eq 0 ] && return 0

  if can_install; then
    echo "Installing ${missing[*]}"
    install "${missing[@]}" 2>/dev/null && return
    run_apt update && install "${missing[@]}" && return
  fi
  echo "Some packages couldn't be installed. Ask an administrator to run this command:"
  echo "apt-get install ${missing[*]}"
}

can_install() { [ "$(id -u)" -eq 0 ] || command -v sudo >/dev/null; }

install() { run_apt install -y --no-install-recommends "$@"; }

run_apt() {
  local as_root=()
  [ "$(id -u)" -eq 0 ] || as_root=(sudo)
  # Wait if another program is installing packages, and retry if a mirror doesn't respond.
  "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get -qq \
    -o DPkg::Lock::Timeout=300 -o Acquire::Retries=3 -o Acquire::http::Timeout=30 "$@" >/dev/null
}

# Finds or installs the .NET SDK that global.json requires.
need_dotnet() {
  local original_path=$PATH folder
  # An older SDK may come first in PATH.
  for folder in "" "${DOTNET_ROOT:+$DOTNET_ROOT:}" "${HOME:-}/.dotnet:"; do
    PATH=$folder$original_path
    dotnet --version >/dev/null 2>&1 && return
  done
  PATH=$original_path
  need dotnet-sdk-10.0
  dotnet --version >/dev/null 2>&1 && return
  echo "VelkGame needs the .NET 10 SDK: https://dotnet.microsoft.com/download"
  exit 1
}

# Libraries that the game's window needs.
window_packages=(libgl1 libegl1 libgl1-mesa-dri libx11-6 libxext6 libxcursor1 libxi6 libxrandr2 libxkbcommon0)

# Fonts for players who write in Arabic, Hebrew, Chinese, Japanese, Korean or Thai.
font_packages=(fonts-dejavu-core fonts-droid-fallback fonts-nanum fonts-tlwg-loma-ttf)

export DOTNET_CLI_TELEMETRY_OPTOUT=1 DOTNET_NOLOGO=1 DOTNET_CLI_UI_LANGUAGE=en
export DOTNET_SYSTEM_GLOBALIZATION_INVARIANT=1 # Otherwise, .NET needs libicu.

# Output folder of build_game.
game=out/game

# Builds the game for players, unless it's up to date.
build_game() {
  local stamp=$game/built
  need_dotnet
  needs_build "$stamp" src content || return 0
  # Ctrl+C should stop the script instead of starting the second attempt below.
  trap 'exit 130' INT
  rm -f "$game/VelkGame.dll"
  # Compiling ahead of time makes the game start faster. It needs a package that may be unavailable offline.
  publish -p:CompileAhead=true >/dev/null || publish
  # If the build was killed, such as for lack of memory, it may still have reported success.
  [ -f "$game/VelkGame.dll" ] || publish
  mark_built "$stamp"
}

# Runs a command of the game that saves pictures in the current folder, such as "look". Builds the game first if code or art has
# changed. Layouts and texts don't need a build, because these commands read the original files.
run_preview() {
  local root stamp=out/looked caller=$PWD
  root=$(dirname "$(realpath "${BASH_SOURCE[0]}")")/..
  cd "$root" && need_dotnet || exit
  if needs_build "$stamp" src content/art content/sound content/world; then
    build_desktop && mark_built "$stamp" || exit
  fi
  cd "$caller" && exec dotnet "$root/src/Desktop/bin/Release/net10.0/VelkGame.dll" "$@"
}

build_desktop() { dotnet msbuild src/Desktop -restore -p:Configuration=Release -v:quiet -nologo "$@"; }

publish() { build_desktop -t:Publish -p:PublishDir="$PWD/$game/" "$@"; }

# needs_build STAMP FOLDER...: Checks whether anything in the folders has changed since the last build. The modification time of
# the stamp file says when that was.
needs_build() {
  local stamp=$1 project changed_file
  shift
  if [ -f "$stamp" ]; then
    changed_file=$(find "$@" Directory.* global.json -newer "$stamp" -not -path '*/bin*' -not -path '*/obj*' -print -quit)
    [ -n "$changed_file" ] || return 1
  fi
  mkdir -p "$(dirname "$stamp")"
  # Create the output folders before the build. Otherwise, the projects would count as changed the next time.
  for project in src/*/; do mkdir -p "$project"{bin,obj}; done
  # Files that change during the build have to be built again, so remember when it started.
  touch "$stamp.begun"
  echo "Building the game. The first time takes a minute." >&2
}

# mark_built STAMP: Records that the build has succeeded, with the time at which it started.
mark_built() { mv "$1.begun" "$1"; }
