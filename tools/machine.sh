# What the commands of this folder need from the machine. Source it, then: need PACKAGE...

# Installs Debian packages that are missing; costs nothing when they are there.
need() {
  command -v dpkg-query >/dev/null || return 0
  local missing=() package
  for package in "$@"; do
    dpkg-query -W -f '${db:Status-Status}' "$package" 2>/dev/null | grep -qx installed || missing+=("$package")
  done
  [ ${#missing[@]} -eq 0 ] && return 0

  echo "Installing ${missing[*]}"
  local root=()
  [ "$(id -u)" -eq 0 ] || root=(sudo)
  "${root[@]}" apt-get update -qq &&
    DEBIAN_FRONTEND=noninteractive "${root[@]}" apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null
}

# What a window of the game loads.
window_packages=(libgl1 libegl1 libgl1-mesa-dri libx11-6 libxext6 libxcursor1 libxi6 libxrandr2 libxkbcommon0)

# Letters for players who write Arabic, Hebrew, Chinese, Japanese, Korean or Thai.
font_packages=(fonts-dejavu-core fonts-droid-fallback fonts-nanum fonts-tlwg-loma-ttf)

export DOTNET_CLI_TELEMETRY_OPTOUT=1 DOTNET_NOLOGO=1 DOTNET_CLI_UI_LANGUAGE=en

build_game() { dotnet msbuild src/Desktop -restore -p:Configuration=Release -v:quiet -nologo; }
