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

# The .NET SDK that global.json asks for.
need_dotnet() {
  PATH=$PATH:${HOME:-}/.dotnet
  dotnet --version >/dev/null 2>&1 && return
  need dotnet-sdk-10.0
  hash -r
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

# Builds the game if code or art has changed since the last look. Layouts and texts are read where they are written.
build_for_look() {
  local stamp=src/Desktop/obj/looked
  [ -f "$stamp" ] && [ -z "$(find src content Directory.* -type f -newer "$stamp" \
    -not -path '*/bin/*' -not -path '*/obj/*' -not -path 'content/ui/*' -not -path 'content/text/*' -print -quit)" ] && return
  mkdir -p src/Desktop/obj
  touch "$stamp.begun" # What changes while it is built is built the next time.
  build_game
  mv "$stamp.begun" "$stamp"
}

build_game() {
  need_dotnet
  dotnet msbuild src/Desktop -restore -p:Configuration=Release -v:quiet -nologo
}
