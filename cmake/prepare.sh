# Sourced by ./print, ./show, ./test and ./bench: installs what is missing, builds, and sets up a computer.

house=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd -P)

packages=(g++ clang-format cmake ninja-build libsqlite3-dev sqlite3 libexpat1-dev libgtest-dev libgmock-dev
          libfreetype-dev libpng-dev libjpeg62-turbo-dev libusb-1.0-0-dev fonts-liberation
          libxcb1-dev libxcb-randr0-dev libxcb-shape0-dev libxcb-xkb-dev libxkbcommon-x11-dev)

die() { echo "$(basename "$0"): $*" >&2; exit 1; }
die_unwritten() { die "nothing can be written to $1: is it somebody else's, or the disk full?"; } # folder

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

# What the product is called stands in one place for all.
of_product() { sed -n "s/^#define PRODUCT_$1 *\"*\([^\"]*\)\"*$/\1/p" "$house/setup/Product.h"; }
model="$(of_product COMPANY) $(of_product MODEL)" monitor="$model Port"
product_id=$(of_product ID) # 0x, and the numbers of maker and product

# For one command at a time. What goes on running behind it must not have 9 open.
lock() { open_lock "$1" && flock 9; } # file or folder
# Whoever can open a file can lock it, and other accounts would keep everybody waiting.
open_lock() { # file or folder
  local code
  umask 077
  exec 9>>"$1.turn"
  code=$?
  umask "$usual_mask"
  return $code
}
usual_mask=$(umask)
unlock() { exec 9>&-; }

# The first build takes minutes: on a terminal one line says how far it is. Reads what ninja says.
count_steps() {
  local line
  while IFS= read -r line; do
    [ -t 1 ] && [[ $line =~ ^\[([1-9][0-9]*)/([0-9]+)\] ]] && printf '\rbuilding: %s of %s' "${BASH_REMATCH[@]:1}"
  done
  [ ! -t 1 ] || printf '\r\33[K'
}

build() { # folder under build/, targets (or all), cmake options...
  local folder=$house/build/$1 targets=$2; shift 2
  local log=$folder.log
  { mkdir -p "$folder" && lock "$folder"; } 2>/dev/null || die_unwritten "$folder"
  # Once there are rules, ninja sees by itself when they have changed.
  { { [ -e "$folder/build.ninja" ] && grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$house" "$folder/CMakeCache.txt"; } ||
    cmake -S "$house" -B "$folder" -G Ninja "$@"; } >"$log" 2>&1 &&
    cmake --build "$folder" --target $targets 2>&1 | tee -a "$log" | count_steps
  [ "${PIPESTATUS[*]}" = "0 0 0" ] && unlock && return
  grep -v '^\[' "$log" | grep -E -m 20 -A 5 'error|FAILED|Error' >&2 || tail -20 "$log" >&2
  die "the build failed; all of it is in ${log#"$PWD"/}"
}

# The product as an installation leaves it, on the computer in build/computer or WINROOT. Until `unlock` no other
# command does anything there.
set_up_computer() { # part...
  export WINROOT=${WINROOT:-$house/build/computer}
  made=$house/build/test
  system32=$WINROOT/drives/c/WINDOWS/system32
  { mkdir -p "$WINROOT" && lock "$WINROOT/running" && enlist command $$; } 2>/dev/null || die_unwritten "$WINROOT"
  local trouble
  trouble=$(tool deliver "$@" 2>&1) ||
    die "the product cannot be installed: ${trouble%%$'\n'*}. WINROOT can name a folder with more room"
  has_room || die "the disk is full: there have to be 5 MB for $WINROOT"
  # Or the driver would open the status window for each new printer.
  printf '[Options]\r\nPostInstallDialogs=0\r\nDesktopIcon=0\r\n' >"$system32/vr__plc.ini"
}
# On a full disk programs wait for each other, and none can say why.
has_room() {
  head -c 5M /dev/zero 2>/dev/null >"$WINROOT/room"
  local code=$?
  rm -f "$WINROOT/room"
  return $code
}
tool() { "$made/programs/$1.exe" "${@:2}" 9>&-; }

# Several commands may use a computer at a time. They stand in its file `running`, and so does what they have started
# for all: whoever ends as the last one switches that off. A process's number comes again, but not with its beginning.
#
#   command 4711 123456             or "ended" for "command"
#   program 4712 123460 spoolsv
#   host    /path/of/VR__duze.exe
beginning_of() { awk '$3 != "Z" { print $22 }' "/proc/$1/stat" 2>/dev/null; }
enlist() { # command|program, process, name of the program
  local stat
  # Without a process of its own, which Ctrl+C would end.
  read -ra stat 2>/dev/null <"/proc/$2/stat" && echo "$1 $2 ${stat[21]} ${3-}" >>"$WINROOT/running"
}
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
    echo 2>/dev/null >"$log" || die_unwritten "$WINROOT" # and "ready" has room behind it
    local interrupted=
    trap interrupted=yes INT HUP # nobody would switch off what is not enlisted yet
    # The terminal of this command may be closed before another one has ended.
    setsid "$made/programs/$1.exe" "${@:2}" >>"$log" 2>&1 <>"${orders:-/dev/null}" 9>&- &
    process=$!
    disown # and whoever kills it need not read so here
    enlist program $process "$1"
    stop_started_at_exit
    [ ! "$interrupted" ] || kill -INT $$
  fi
  for _ in {1..2400}; do
    grep -q "$ready" "$log" && { [ ! "$found" ]; return; }
    [ "$(beginning_of $process)" ] || { grep -q already "$log" && return 1; cat "$log" >&2; die "$1 does not start"; }
    sleep 0.05
  done
  die "$1 has not said that it is ready; is the disk full?"
}
# The simulated all-in-one is one of the product's, and does what any command writes into the computer's `orders`.
plug_in() { # option of allinone...
  local orders=$WINROOT/orders
  [ -p "$orders" ] || mkfifo -m 600 "$orders"
  start "plugged into port" allinone --bytes no --pid "${product_id:6}" "$@"
}
# Brings the printers on the machine's own USB here.
connect_usb() { start '^ready' cable; }
# Why one is missing.
tell_usb_trouble() { grep -vE '^($|ready|(un)?plugged)' "$WINROOT/cable.log" >&2; }
stop_programs() { # process...
  local process
  for process in "$@"; do
    kill "$process"
    for _ in {1..200}; do [ "$(beginning_of "$process")" ] || break; sleep 0.02; done
    kill -9 "$process" 2>/dev/null # stopped, it would not hear the first
  done
}
# Whatever ends this command ends what it has started.
stop_started_at_exit() {
  trap stop_started EXIT
  trap - INT
  trap "trap '' HUP; exit 129" HUP # a closed terminal tells it twice, which bash does not survive without a trap
}
stop_started() {
  trap '' INT HUP TERM # who is impatient presses Ctrl+C twice
  [ ${#started[@]} = 0 ] || kill "${started[@]}" 2>/dev/null
  [ -e "${WINROOT-}/running" ] || return
  lock "$WINROOT/running"
  local all
  all=$(sed "s/^command $$ /ended   $$ /" "$WINROOT/running")
  echo "$all" 2>/dev/null 1<>"$WINROOT/running" # in its place: a full disk has no other
  if [ ! "$(living command)" ]; then
    local host
    # The printers go last: the host may still be telling one that its document has ended.
    stop_programs $(living program spoolsv)
    host=$(sed -n 's/^host //p' "$WINROOT/running" | tail -1)
    [ ! "$host" ] || "$host" -suspend 9>&- # it is a service, and would go on
    stop_programs $(living program)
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
add_printer() { # name, port, its monitor if that is not the product's
  tool spool printer add "$1" --port "$2" --monitor "${3-$monitor}" --driver "$model" || exit
}
