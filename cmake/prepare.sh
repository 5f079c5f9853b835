# Sourced by ./print, ./show, ./test and ./bench: installs what is missing, builds, and sets up a computer.

house=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)

packages=(g++ clang-format cmake ninja-build libsqlite3-dev sqlite3 libexpat1-dev libgtest-dev libgmock-dev
          libfreetype-dev libpng-dev libjpeg62-turbo-dev fonts-liberation
          libxcb1-dev libxcb-shape0-dev libxcb-xkb-dev libxkbcommon-x11-dev)

die() { echo "$(basename "$0"): $*" >&2; exit 1; }

install_packages() { # package...
  local missing=()
  for package in "$@"; do
    [ "$(dpkg-query -Wf '${db:Status-Status}' "$package" 2>/dev/null)" = installed ] || missing+=("$package")
  done
  [ ${#missing[@]} -eq 0 ] && return
  [ "$(id -u)" = 0 ] || die "these packages are missing; as root: apt-get install ${missing[*]}"
  echo "installing ${missing[*]}"
  { apt-get update && DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends "${missing[@]}"; } \
    >"${TMPDIR:-/tmp}/apt.log" 2>&1 || { tail -5 "${TMPDIR:-/tmp}/apt.log" >&2; die "could not install the packages"; }
}

build() { # folder under build/, targets (or all), cmake options...
  local folder=$house/build/$1 targets=$2; shift 2
  local log=$folder.log
  mkdir -p "$folder"
  { cmake -S "$house" -B "$folder" -G Ninja "$@" && cmake --build "$folder" --target $targets; } >"$log" 2>&1 && return
  grep -E -m 20 -A 5 'error|FAILED|Error' "$log" >&2 || tail -20 "$log" >&2
  die "the build failed; all of it is in ${log#"$PWD"/}"
}

# The product as an installation leaves it, on the computer in build/computer or WINROOT.
set_up_computer() { # part...
  export WINROOT=${WINROOT:-$house/build/computer}
  made=$house/build/test
  system32=$WINROOT/drives/c/WINDOWS/system32
  tool deliver "$@" || die "the product cannot be installed"
  # Or the driver would open the status window for each new printer.
  printf '[Options]\r\nPostInstallDialogs=0\r\nDesktopIcon=0\r\n' >"$system32/vr__plc.ini"
}
tool() { "$made/programs/$1.exe" "${@:2}"; }

started=() own_host=

# Runs in the background until the end, and returns when it has said so. Fails for one that runs already. It reads what is
# typed when somebody has put that into $typed.
start() { # what it says when it is ready, program, words...
  local ready=$1 log=$WINROOT/$2.log; shift
  : >"$log"
  "$made/programs/$1.exe" "${@:2}" >>"$log" 2>&1 <"${typed:-/dev/null}" &
  started+=($!)
  until grep -q "$ready" "$log"; do
    kill -0 $! 2>/dev/null || { grep -q 'runs already' "$log" && return 1; cat "$log" >&2; die "$1 does not start"; }
    sleep 0.05
  done
}
# For the exit.
stop_started() {
  [ ${#started[@]} -gt 0 ] || return
  kill "${started[@]}" 2>/dev/null
  wait
  [ ! "$own_host" ] || "$own_host" -suspend # the host is a service, and would go on
}
# With the product's host and its print monitor.
start_spooler() { # host, monitor
  local host=$system32/$1.exe monitor=$2 state
  "$host" -resume
  start ready spoolsv && own_host=$host
  tool spool monitors | grep -q "$monitor" || "$host" -addmonitor
  # Until the monitor has started it has no ports.
  while state=$(tool spool monitors | grep -F "$monitor"); [[ $state = *"not ready"* ]]; do sleep 0.05; done
  [[ $state = *works ]] || die "the print monitor does not work: ${state:-it is not installed}"
}

model="Vorn X100 Series" monitor="$model Port"

# With the driver, so that printers can be added.
start_printing() { # part...
  set_up_computer system driver "$@"
  start_spooler VR__duze "$monitor"
  tool spool driver add "$model" vr__dr5c.dll vr__ui5c.dll || exit
}
add_printer() { # name, port
  tool spool printer add "$1" --port "$2" --monitor "$monitor" --driver "$model" || exit
}
