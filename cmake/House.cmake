# The rules of the house, said once. A room's CMakeLists.txt only names what is in it:
#
#   house_room(NAME [LINKS room...])                  a static library compiled into modules and programs
#   house_module(NAME EXPORTS name... [LINKS room...]) NAME.dll, loaded by name; delivered under a brand's prefix;
#                                                     platform/modules/pattern is the one to copy. With ORDINALS
#                                                     programs also find the exports by number, in their order from 1
#   house_program(NAME [LINKS room...])               NAME.exe likewise, with a main or a WinMain
#   house_test(NAME [LINKS room...] [NEEDS target...] [SANITIZED [SINGLE_THREADED]] [ALONE Suite.Test...])
#                                                     every *_test.cpp of the folder in one test program, also run
#                                                     under the sanitizers when marked; under the one for
#                                                     threads only when it has some. ALONE is for a test on so fast a
#                                                     clock that a busy neighbour looks like a dead device
#   house_fuzz(NAME SOURCE file [LINKS room...] [NEEDS target...])
#                                                     a fuzz target, built and run under the address sanitizer; its
#                                                     seeds lie in seeds/NAME
#   house_resources(NAME [SOURCES script...] [DEFINES name...])
#                                                     NAME.dll without code, from the resource scripts of the folder NAME/
#   house_deliver(TARGET PART PLACE...)               what an installation puts where: setup/Installation.h names the
#                                                     parts. Places count from system32, as in ${drivers}/vr__prpb.dll.
#                                                     A file of the folder can be delivered like a target
#
# With RESOURCES script... modules, programs and tests have resources of their own. Scripts go through the preprocessor:
# they may include headers of nothing but #defines. platform/programs/rescomp says what can stand in them.
#
# Rooms, modules and programs take the sources of their folder unless SOURCES names them; tests take their folder's
# tests. FOLDERS names the folders below it that belong to it too.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_POSITION_INDEPENDENT_CODE ON)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
if(NOT CMAKE_BUILD_TYPE)
  set(CMAKE_BUILD_TYPE RelWithDebInfo)
endif()
# The checks of a debug build cost little here, and a release without them has never been tested.
set(CMAKE_CXX_FLAGS_RELWITHDEBINFO "-O2 -g1")

# What a library's change means for those who use it stands in its headers, and those are looked at in any case. Else one
# changed line in platform/ would link all programs anew, and then compile all resources, since one of these does that.
set(CMAKE_LINK_DEPENDS_NO_SHARED ON)

set(SANITIZE "" CACHE STRING "address, thread or nothing")

# Modules must have statics of their own and leave the process when they are freed: that is what the
# visibility flags are for. Without -fno-gnu-unique one std::make_shared keeps a module mapped for ever.
add_compile_options(-Wall -Wextra -Werror -fvisibility=hidden -fvisibility-inlines-hidden -ffp-contract=off)
if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU")
  add_compile_options(-fno-gnu-unique)
endif()
# What GetProcAddress answers is cast to the type that the function has.
add_compile_options(-Wno-cast-function-type)
# An export may leave its type to its definition: no C program is compiled against it.
add_compile_options($<$<CXX_COMPILER_ID:Clang>:-Wno-return-type-c-linkage>)

# Both sanitizers are clang's: g++ takes three times as long, most of it for the tests' own code.
if(SANITIZE AND NOT CMAKE_CXX_COMPILER_ID STREQUAL "Clang")
  message(FATAL_ERROR "SANITIZE needs clang; see ./test")
endif()
if(SANITIZE STREQUAL "address")
  # Types of two modules never share their type information, which "vptr" and "function" would take for wrong casts.
  set(sanitizers -fsanitize=fuzzer-no-link,address,undefined -fno-sanitize=vptr,function -fno-sanitize-recover=all)
elseif(SANITIZE STREQUAL "thread")
  set(sanitizers -fsanitize=thread)
elseif(SANITIZE)
  message(FATAL_ERROR "SANITIZE is address or thread, not ${SANITIZE}")
endif()
add_compile_options(${sanitizers} -fno-omit-frame-pointer)
add_link_options(${sanitizers})
if(SANITIZE)
  # For tests that measure time or memory, of which sanitizers take more.
  add_compile_definitions(HOUSE_SANITIZED)
  # What is GUARDED_BY a lock is touched under it alone.
  add_compile_options(-Wthread-safety)
else()
  # What a module lacks shows when it is linked, not when it is loaded. The sanitizers' own functions are the program's.
  add_link_options(-Wl,-z,defs)
endif()

enable_testing()
include(GoogleTest)
find_package(GTest REQUIRED)

set(house_modules_dir ${CMAKE_BINARY_DIR}/modules)
set(house_programs_dir ${CMAKE_BINARY_DIR}/programs)

# Most of a test's compilation is reading Google Test: every test program shares one reading of it. After that
# g++ 12 takes constant texts that are put together for overruns. Under a sanitizer tests cost more than the product,
# unless they are compiled as they stand.
set(house_test_options $<$<CXX_COMPILER_ID:GNU>:-fpch-preprocess;-Wno-array-bounds;-Wno-stringop-overflow>)
if(SANITIZE)
  list(APPEND house_test_options -O0)
endif()
file(CONFIGURE OUTPUT test_headers.cpp CONTENT "int main() {}\n")
add_executable(test_headers ${CMAKE_CURRENT_BINARY_DIR}/test_headers.cpp)
target_include_directories(test_headers PRIVATE ${PROJECT_SOURCE_DIR}/platform/include)
target_link_libraries(test_headers PRIVATE GTest::gmock)
target_compile_options(test_headers PRIVATE ${house_test_options})
target_precompile_headers(test_headers PRIVATE <gmock/gmock.h> <windows.h>)

# The sanitizer builds share one reading of the C++ library, too. The normal build does not: there each file proves that
# it includes what it needs.
if(SANITIZE)
  file(CONFIGURE OUTPUT library_headers.cpp CONTENT "")
  add_library(library_headers STATIC ${CMAKE_CURRENT_BINARY_DIR}/library_headers.cpp)
  target_precompile_headers(library_headers PRIVATE
    <algorithm> <atomic> <functional> <map> <memory> <optional> <string> <string_view> <vector>)
endif()
function(_house_library_headers name)
  if(SANITIZE)
    target_precompile_headers(${name} REUSE_FROM library_headers)
  endif()
endfunction()

# All that ./test runs under a sanitizer.
add_custom_target(sanitized)

# The laws that show in sources and binaries are tests of their own: cmake/check-CHECK says what it looks for.
# Sanitizers bring names of their own into binaries.
function(_house_check check name)
  if(NOT SANITIZE)
    add_test(NAME ${check}.${name} COMMAND ${PROJECT_SOURCE_DIR}/cmake/check-${check} ${ARGN})
  endif()
endfunction()
function(_house_check_calls name)
  # Measurements compare with the machine itself, and the program that delivers the product comes from outside.
  if(NOT CMAKE_CURRENT_SOURCE_DIR MATCHES "^${PROJECT_SOURCE_DIR}/(platform/|measure$|setup/deliver$)")
    _house_check(calls ${name} $<TARGET_FILE:${name}> $<TARGET_FILE:platform>)
  endif()
endfunction()
_house_check(includes house ${PROJECT_SOURCE_DIR})
_house_check(format house ${PROJECT_SOURCE_DIR})

# What fits the pattern in the calling folder and in those below it that are named.
function(_house_glob out pattern)
  list(TRANSFORM ARGN REPLACE ".+" "${CMAKE_CURRENT_SOURCE_DIR}/\\0/${pattern}")
  file(GLOB found CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/${pattern} ${ARGN})
  set(${out} ${found} PARENT_SCOPE)
endfunction()
# Their sources: all but tests, measurements and fuzz targets.
function(_house_sources out)
  _house_glob(found *.cpp ${ARGN})
  list(FILTER found EXCLUDE REGEX "_(test|bench|fuzz)\\.cpp$")
  set(${out} ${found} PARENT_SCOPE)
endfunction()

macro(_house_arguments)
  cmake_parse_arguments(PARSE_ARGV 1 arg "SANITIZED;SINGLE_THREADED;ORDINALS" "SOURCE" "SOURCES;FOLDERS;LINKS;EXPORTS;NEEDS;ALONE;RESOURCES")
  if(arg_UNPARSED_ARGUMENTS)
    message(FATAL_ERROR "${name}: what is ${arg_UNPARSED_ARGUMENTS}?")
  endif()
  if(NOT arg_SOURCES)
    _house_sources(arg_SOURCES ${arg_FOLDERS})
  endif()
endmacro()

# All scripts become one file: a section for a module with code when its name ends in .res, else a module without.
function(_house_rescomp out scripts)
  set(all ${CMAKE_CURRENT_BINARY_DIR}/${name}.rc)
  list(TRANSFORM scripts REPLACE "(.+)" "#include \"${CMAKE_CURRENT_SOURCE_DIR}/\\1\"\n" OUTPUT_VARIABLE lines)
  list(JOIN lines "" lines)
  file(CONFIGURE OUTPUT ${all} CONTENT "${lines}" @ONLY)
  list(TRANSFORM arg_DEFINES PREPEND -D OUTPUT_VARIABLE defines)
  add_custom_command(OUTPUT ${out} DEPENDS rescomp ${all} DEPFILE ${all}.d VERBATIM
    COMMAND ${CMAKE_CXX_COMPILER} -E -undef -x c++ ${defines} -I ${PROJECT_SOURCE_DIR}
      -MD -MQ ${out} -MF ${all}.d -o ${all}.i ${all}
    COMMAND rescomp ${out} ${all}.i)
endfunction()

function(house_resources name)
  cmake_parse_arguments(PARSE_ARGV 1 arg "" "" "SOURCES;DEFINES")
  if(NOT arg_SOURCES)
    file(GLOB arg_SOURCES CONFIGURE_DEPENDS RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} ${name}/*.rc)
  endif()
  _house_rescomp(${house_modules_dir}/${name}.dll "${arg_SOURCES}")
  add_custom_target(${name} ALL DEPENDS ${house_modules_dir}/${name}.dll)
endfunction()

# Into a target that has code. Without the R in its flags the linker would drop the section, which nothing refers to.
function(_house_add_resources name)
  if(arg_RESOURCES)
    set(section ${CMAKE_CURRENT_BINARY_DIR}/${name}.res)
    _house_rescomp(${section} "${arg_RESOURCES}")
    set(source ${CMAKE_CURRENT_BINARY_DIR}/${name}_resources.cpp)
    file(CONFIGURE OUTPUT ${source} @ONLY CONTENT
      [[asm(".pushsection .winres,\"aR\",@progbits\n.balign 8\n.incbin \"@section@\"\n.popsection");]])
    set_source_files_properties(${source} PROPERTIES OBJECT_DEPENDS ${section} SKIP_PRECOMPILE_HEADERS ON)
    target_sources(${name} PRIVATE ${source})
  endif()
endfunction()

# Programs and modules tell their version. What plays the system has none, or its own.
macro(_house_add_version)
  if(NOT CMAKE_CURRENT_SOURCE_DIR MATCHES "^${PROJECT_SOURCE_DIR}/platform/")
    file(RELATIVE_PATH version ${CMAKE_CURRENT_SOURCE_DIR} ${PROJECT_SOURCE_DIR}/setup/version.rc)
    list(APPEND arg_RESOURCES ${version})
  endif()
endmacro()

function(house_room name)
  _house_arguments()
  add_library(${name} STATIC ${arg_SOURCES})
  _house_library_headers(${name})
  target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR})
  target_link_libraries(${name} PUBLIC platform ${arg_LINKS})
  _house_check_calls(${name})
endfunction()

function(house_module name)
  _house_arguments()
  # A number is one more name for the function, which GetProcAddress knows.
  if(arg_ORDINALS)
    set(number 0)
    foreach(export ${arg_EXPORTS})
      math(EXPR number "${number} + 1")
      list(APPEND arg_EXPORTS ordinal.${number})
      list(APPEND ordinals -Wl,--defsym=ordinal.${number}=${export})
    endforeach()
  endif()
  set(script ${CMAKE_CURRENT_BINARY_DIR}/${name}.exports)
  list(JOIN arg_EXPORTS "; " exports)
  file(CONFIGURE OUTPUT ${script} CONTENT "{ global: ${exports}; local: *; };\n")
  add_library(${name} MODULE ${arg_SOURCES})
  _house_library_headers(${name})
  set_target_properties(${name} PROPERTIES PREFIX "" SUFFIX ".dll"
    LIBRARY_OUTPUT_DIRECTORY ${house_modules_dir} LINK_DEPENDS ${script})
  target_include_directories(${name} PRIVATE ${PROJECT_SOURCE_DIR})
  target_link_libraries(${name} PRIVATE ${arg_LINKS} platform)
  # DllMain is the entry point of the file, as Windows has it, and so no export.
  target_link_options(${name} PRIVATE -Wl,-Bsymbolic -Wl,--version-script=${script} -Wl,--no-undefined-version
    -Wl,--require-defined=DllMain -Wl,-e,DllMain ${ordinals})
  _house_add_version()
  _house_add_resources(${name})
  _house_check(exports ${name} $<TARGET_FILE:${name}> ${arg_EXPORTS})
  _house_check_calls(${name})
endfunction()

# The target `product` builds all that is delivered; the build's file of that name says what it is, a line a place:
#
#   windows modules/prpb.dll vrkbprpb.dll
add_custom_target(product)
file(GENERATE OUTPUT ${CMAKE_BINARY_DIR}/product CONTENT "$<JOIN:$<TARGET_PROPERTY:product,HOUSE_DELIVERED>,\n>\n")
set(drivers spool/drivers/w32x86/3)
set(product_header ${PROJECT_SOURCE_DIR}/setup/Product.h)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${product_header})
file(STRINGS ${product_header} product_names REGEX "define PRODUCT_(COMPANY|MODEL) \"")
list(TRANSFORM product_names REPLACE ".*\"(.*)\"" "\\1")
list(JOIN product_names " " product_name)
set(own_programs "../../Program Files/${product_name}")
function(house_deliver name part)
  set(file modules/${name}.dll)
  if(NOT TARGET ${name})
    set(file files/${name})
    configure_file(${name} ${CMAKE_BINARY_DIR}/${file} COPYONLY)
  else()
    get_target_property(type ${name} TYPE)
    if(type STREQUAL "EXECUTABLE")
      set(file programs/${name}.exe)
    endif()
    add_dependencies(product ${name})
  endif()
  foreach(place ${ARGN})
    set_property(TARGET product APPEND PROPERTY HOUSE_DELIVERED "${part} ${file} ${place}")
  endforeach()
endfunction()

function(_house_executable name)
  add_executable(${name} ${ARGN} $<TARGET_OBJECTS:program_main>)
  target_include_directories(${name} PRIVATE ${PROJECT_SOURCE_DIR})
  # A program that calls no platform function itself would drop the library, and its modules could not load.
  target_link_options(${name} PRIVATE -Wl,--no-as-needed -Wl,--wrap=main)
  target_link_libraries(${name} PRIVATE ${arg_LINKS} platform)
  _house_add_resources(${name})
  # What it loads when it shows windows on a display.
  add_dependencies(${name} platform_x11)
endfunction()

function(house_program name)
  _house_arguments()
  _house_add_version()
  _house_executable(${name} ${arg_SOURCES})
  target_link_libraries(${name} PRIVATE program_winmain)
  set_target_properties(${name} PROPERTIES SUFFIX ".exe" RUNTIME_OUTPUT_DIRECTORY ${house_programs_dir})
  _house_check_calls(${name})
endfunction()

function(house_test name)
  _house_arguments()
  _house_glob(tests *_test.cpp ${arg_FOLDERS})
  _house_executable(${name} ${tests})
  target_link_libraries(${name} PRIVATE computer_test_main GTest::gmock)
  target_compile_options(${name} PRIVATE ${house_test_options})
  target_precompile_headers(${name} REUSE_FROM test_headers)
  set(labels "")
  if(arg_SANITIZED AND NOT (arg_SINGLE_THREADED AND SANITIZE STREQUAL "thread"))
    set(labels sanitized)
    add_dependencies(sanitized ${name})
  endif()
  if(arg_NEEDS)
    add_dependencies(${name} ${arg_NEEDS})
  endif()
  gtest_discover_tests(${name} TEST_PREFIX ${name}. NO_PRETTY_VALUES DISCOVERY_MODE PRE_TEST
    PROPERTIES TIMEOUT 300 LABELS "${labels}")
  # Whether the long forms are wanted is only known when the tests run.
  set(limits ${CMAKE_CURRENT_BINARY_DIR}/${name}_limits.cmake)
  file(CONFIGURE OUTPUT ${limits} @ONLY CONTENT [[
if(DEFINED ENV{TEST_LONG} AND @name@_TESTS)
  set_tests_properties(${@name@_TESTS} PROPERTIES TIMEOUT 3600)
endif()
foreach(test IN ITEMS @arg_ALONE@)
  set_tests_properties(@name@.${test} PROPERTIES RUN_SERIAL TRUE)
endforeach()
]])
  set_property(DIRECTORY APPEND PROPERTY TEST_INCLUDE_FILES ${limits})
endfunction()

function(house_fuzz name)
  if(NOT SANITIZE STREQUAL "address")
    return()
  endif()
  _house_arguments()
  _house_executable(${name} ${arg_SOURCE})
  add_dependencies(sanitized ${name})
  target_link_options(${name} PRIVATE -fsanitize=fuzzer)
  set_target_properties(${name} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/fuzz)
  if(arg_NEEDS)
    add_dependencies(${name} ${arg_NEEDS})
  endif()
  add_test(NAME fuzz.${name} COMMAND ${PROJECT_SOURCE_DIR}/cmake/run-fuzz
    $<TARGET_FILE:${name}> ${CMAKE_CURRENT_SOURCE_DIR}/seeds/${name})
  set_tests_properties(fuzz.${name} PROPERTIES LABELS sanitized)
endfunction()
