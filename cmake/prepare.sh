# Sourced by ./print, ./show, ./test and ./bench: installs what is missing, builds, and sets up a computer.

house=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)

packages=(g++ clang-format cmake ninja-build libsqlite3-dev sqlite3 libexpat1-dev libgtest-dev libgmock-dev
          libfreetype-dev libpng-dev libjpeg62-turbo-dev libusb-1.0-0-dev fonts-liberation
          libxcb1-dev libxcb-randr0-dev libxcb-shape0-dev libxcb-xkb-dev libxkbcommon-x11-dev)

die() { echo "$(basename "$0"): $*" >&2; exit 1; }

install_packages() { # package...
  local installed missing=()
  installed=$(dpkg-query -Wf '/${db:Status-Status} ${Package}/' "$@" 2>/dev/null)
  for package in "$@"; do
    [[ $installed = *"/installed $package/"* ]] || missing+=("$package")
  done
  [ ${#missing[@]} -eq 0 ] && return
  [ "$(id -u)" = 0 ] || die "these packages are missing; as root: apt-get install ${missing[*]}"
  echo "installing ${missing[*]}"
  { apt-get update && DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends "${missing[@]}"; } \
    >"${TMPDIR:-/tmp}/apt.log" 2>&1 || { tail -5 "${TMPDIR:-/tmp}/apt.log" >&2; die "could not install the packages"; }
  rm -f "$house"/build/*/build.ninja # which may leave out what had been missing
}

# For one command at a time. What goes on running behind it must not have 9 open.
lock() { exec 9>>"$1.lock" && flock 9; } # file or folder
unlock() { exec 9>&-; }

build() { # folder under build/, targets (or all), cmake options...
  local folder=$house/build/$1 targets=$2; shift 2
  local log=$folder.log
  mkdir -p "$folder"
  lock "$folder"
  # Once there are rules, ninja sees by itself when they have changed.
  { { [ -e "$folder/build.ninja" ] && grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$house" "$folder/CMakeCache.txt"; } ||
    cmake -S "$house" -B "$folder" -G Ninja "$@"; } >"$log" 2>&1 &&
    cmake --build "$folder" --target $targets >>"$log" 2>&1 && unlock && return
  grep -E -m 20 -A 5 'error|FAILED|Error' "$log" >&2 || tail -20 "$log" >&2
  die "the build failed; all of it is in ${log#"$PWD"/}"
}

# The product as an installation leaves it, on the computer in build/computer or WINROOT. Until `unlock` no other
# command does anything there.
set_up_computer() { # part...
  export WINROOT=${WINROOT:-$house/build/computer}
  made=$house/build/test
  system32=$WINROOT/drives/c/WINDOWS/system32
  mkdir -p "$WINROOT"
  lock "$WINROOT/running"
  enlist command $$
  tool deliver "$@" || die "the product cannot be installed"
  # Or the driver would open the status window for each new printer.
  printf '[Options]\r\nPostInstallDialogs=0\r\nDesktopIcon=0\r\n' >"$system32/vr__plc.ini"
}
tool() { "$made/programs/$1.exe" "${@:2}" 9>&-; }

# Several commands may use a computer at a time. They stand in its file `running`, and so does what they have started
# for all: whoever ends as the last one switches that off. A process's number comes again, but not with its beginning.
#
#   command 4711 123456
#   program 4712 123460 spoolsv
#   host    /path/of/VR__duze.exe
beginning_of() { awk '$3 != "Z" { print $22 }' "/proc/$1/stat" 2>/dev/null; }
enlist() { echo "$1 $2 $(beginning_of "$2") ${3-}" >>"$WINROOT/running"; }
living() { # command|program, name of the program...
  local kind process beginning name
  while read -r kind process beginning name; do
    [ "$kind" = "$1" ] && [ "${2-$name}" = "$name" ] && [ "$(beginning_of "$process")" = "$beginning" ] &&
      echo "$process"
  done <"$WINROOT/running"
}

started=() # for this command alone

# Runs for all commands until the last one ends, and returns when it has said so. Fails for one that runs already.
start() { # what it says when it is ready, program, words...
  local ready=$1 log=$WINROOT/$2.log found process; shift
  process=$(living program "$1") found=$process
  if [ ! "$found" ]; then
    : >"$log"
    # The terminal of this command may be closed before another one has ended.
    setsid "$made/programs/$1.exe" "${@:2}" >>"$log" 2>&1 <>"${orders:-/dev/null}" 9>&- &
    process=$!
    disown # and whoever kills it need not read so here
    enlist program $process "$1"
  fi
  until grep -q "$ready" "$log"; do
    [ "$(beginning_of $process)" ] || { grep -q already "$log" && return 1; cat "$log" >&2; die "$1 does not start"; }
    sleep 0.05
  done
  [ ! "$found" ]
}
# The simulated all-in-one does what any command writes into the computer's `orders`.
plug_in() { # option of allinone...
  local orders=$WINROOT/orders
  [ -p "$orders" ] || mkfifo "$orders"
  start "plugged into port" allinone --bytes no "$@"
}
# Brings the printers on the machine's own USB here.
connect_usb() { start '^ready' cable; }
# Why one is missing.
tell_usb_trouble() { grep -vE '^(ready|(un)?plugged)' "$WINROOT/cable.log" >&2; }
# For the exit.
stop_started() {
  [ ${#started[@]} = 0 ] || kill "${started[@]}" 2>/dev/null
  [ -e "${WINROOT-}/running" ] || return
  lock "$WINROOT/running"
  sed -i "/^command $$ /d" "$WINROOT/running"
  if [ ! "$(living command)" ]; then
    local host process
    for process in $(living program); do
      kill "$process"
      for _ in {1..200}; do [ "$(beginning_of "$process")" ] || break; sleep 0.02; done
      kill -9 "$process" 2>/dev/null # stopped, it would not hear the first
    done
    host=$(sed -n 's/^host //p' "$WINROOT/running" | tail -1)
    [ ! "$host" ] || "$host" -suspend 9>&- # it is a service, and would go on
    rm "$WINROOT/running"
  fi
  unlock
}
resume_host() { "$system32/$1.exe" -resume 9>&-; }
# With the last command.
suspend_host() { echo "host $system32/$1.exe" >>"$WINROOT/running"; }
# With the product's host and its print monitor.
start_spooler() { # host, monitor
  local monitor=$2 state
  resume_host "$1"
  start ready spoolsv && suspend_host "$1"
  tool spool monitors | grep -q "$monitor" || "$system32/$1.exe" -addmonitor 9>&-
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
# Our driver draws for simulated printers. Without it real ones print what is ready for them, and show their ink.
add_real_printer() { # port
  tool spool printer add "$1" --port "$1" --monitor "$monitor" || exit
}
add_printer() { # name, port
  tool spool printer add "$1" --port "$2" --monitor "$monitor" --driver "$model" || exit
}
