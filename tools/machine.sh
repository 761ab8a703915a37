# What the commands of this folder need from the machine. Source it, then: need PACKAGE...

# Installs Debian packages that are missing; costs nothing when they are there. What can't be installed is told, and whoever needs
# it says so in turn.
need() {
  command -v apt-get >/dev/null || return 0
  local missing=() package
  for package in "$@"; do
    dpkg-query -W -f '${db:Status-Status}' "$package" 2>/dev/null | grep -qx installed || missing+=("$package")
  done
  [ ${#missing[@]} -eq 0 ] && return 0

  echo "Installing ${missing[*]}"
  install "${missing[@]}" 2>/dev/null || { apt update && install "${missing[@]}"; } || echo "Couldn't install ${missing[*]}"
}

install() { apt install -y --no-install-recommends "$@"; }

apt() {
  local root=()
  [ "$(id -u)" -eq 0 ] || root=(sudo)
  # Another program may be installing, and a mirror may hang.
  "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get -qq \
    -o DPkg::Lock::Timeout=300 -o Acquire::Retries=3 -o Acquire::http::Timeout=30 "$@" >/dev/null
}

# The .NET SDK that global.json asks for. An older one may stand before it in the path.
need_dotnet() {
  local usual=$PATH place
  for place in "" "${DOTNET_ROOT:+$DOTNET_ROOT:}" "${HOME:-}/.dotnet:"; do
    PATH=$place$usual
    dotnet --version >/dev/null 2>&1 && return
  done
  PATH=$usual
  need dotnet-sdk-10.0
  dotnet --version >/dev/null 2>&1 && return
  echo "VelkGame needs the .NET 10 SDK: https://dotnet.microsoft.com/download"
  exit 1
}

# What a window of the game loads.
window_packages=(libgl1 libegl1 libgl1-mesa-dri libx11-6 libxext6 libxcursor1 libxi6 libxrandr2 libxkbcommon0)

# Letters for players who write Arabic, Hebrew, Chinese, Japanese, Korean or Thai.
font_packages=(fonts-dejavu-core fonts-droid-fallback fonts-nanum fonts-tlwg-loma-ttf)

export DOTNET_CLI_TELEMETRY_OPTOUT=1 DOTNET_NOLOGO=1 DOTNET_CLI_UI_LANGUAGE=en
export DOTNET_SYSTEM_GLOBALIZATION_INVARIANT=1 # Does without libicu.

# Where build_game puts the game.
game=out/game

# Builds the game for players if something has changed since the last time.
build_game() {
  need_dotnet
  build_changed "$game/built" src content || return 0
  # A build that the player breaks off ends like one that failed, which is tried in another way.
  trap 'exit 130' INT
  rm -f "$game/VelkGame.dll"
  # Code that is compiled ahead starts faster. Its compiler is a package, which a machine without network may lack.
  publish -p:CompileAhead=true >/dev/null || publish
  # A build that somebody else has ended, such as a system short of memory, says that all went well.
  [ -f "$game/VelkGame.dll" ] || publish
  built "$game/built"
}

# Runs a command of the program that draws pictures, where its caller stands. It is built first if code or art has changed; layouts
# and texts are read where they are written.
draw() {
  local home stamp=out/looked caller=$PWD
  home=$(dirname "$(realpath "${BASH_SOURCE[0]}")")/..
  cd "$home" && need_dotnet || exit
  if build_changed "$stamp" src content/art content/sound content/world; then
    compile && built "$stamp" || exit
  fi
  cd "$caller" && exec dotnet "$home/src/Desktop/bin/Release/net10.0/VelkGame.dll" "$@"
}

compile() { dotnet msbuild src/Desktop -restore -p:Configuration=Release -v:quiet -nologo "$@"; }

publish() { compile -t:Publish -p:PublishDir="$PWD/$game/" "$@"; }

# Whether something in some folders is newer than a stamp; then it tells of the build. What changes meanwhile counts for the next one.
build_changed() {
  local stamp=$1 project
  shift
  [ -f "$stamp" ] && [ -z "$(find "$@" Directory.* global.json -newer "$stamp" \
    -not -path '*/bin*' -not -path '*/obj*' -print -quit)" ] && return 1
  mkdir -p "$(dirname "$stamp")"
  # The build puts its folders beside the code, which would count as a change.
  for project in src/*/; do mkdir -p "$project"{bin,obj}; done
  touch "$stamp.begun"
  echo "Building the game; the first time takes a minute." >&2
}

built() { mv "$1.begun" "$1"; }
