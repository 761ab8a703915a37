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
  find_dotnet && return
  if can_install && offers_package dotnet-sdk-10.0; then
    need dotnet-sdk-10.0
    find_dotnet && return
  fi
  install_dotnet && find_dotnet && return
  echo "VelkGame needs the .NET 10 SDK: https://dotnet.microsoft.com/download"
  exit 1
}

offers_package() {
  apt-cache show "$1" >/dev/null 2>&1 && return
  # In a new container, the package lists are still empty.
  [ "$(id -u)" -eq 0 ] && run_apt update 2>/dev/null && apt-cache show "$1" >/dev/null 2>&1
}

find_dotnet() {
  local original_path=$PATH folder
  # An older SDK may come first in PATH.
  for folder in "" "${DOTNET_ROOT:-}" "${HOME:-}/.dotnet"; do
    PATH=${folder:+$folder:}$original_path
    dotnet --version >/dev/null 2>&1 || continue
    [ -z "$folder" ] || export DOTNET_ROOT=$folder
    return 0
  done
  PATH=$original_path
  return 1
}

# Installs the SDK from Microsoft in the home folder.
install_dotnet() {
  local folder=${HOME:-}/.dotnet new=${HOME:-}/.dotnet/new script item
  command -v curl wget >/dev/null || need ca-certificates curl
  command -v curl wget >/dev/null || return

  echo "Downloading the .NET SDK to $folder. This may take a few minutes."
  script=$(download https://dot.net/v1/dotnet-install.sh) || return
  # An earlier download may have been interrupted.
  rm -rf "$new" && mkdir -p "$new" "$folder/sdk" || return
  if ! TMPDIR=$new bash -s -- --channel 10.0 --install-dir "$new" --no-path <<<"$script" >/dev/null; then
    rm -rf "$new"
    return 1
  fi

  # Keep other versions and their "dotnet" command, which can run newer SDKs, too.
  for item in "$new"/*; do
    [ "$item" = "$new/sdk" ] || [ -f "$folder/${item##*/}" ] || cp -alf "$item" "$folder" || return
  done
  # .NET uses an SDK as soon as its folder exists, so that comes last. If the same version is already there, it's incomplete.
  mv "$new"/sdk/* "$folder/sdk" 2>/dev/null || cp -alf "$new/sdk" "$folder" || return
  rm -rf "$new"
}

download() {
  if command -v curl >/dev/null; then curl -fsSL "$1"; else wget -qO- "$1"; fi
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
