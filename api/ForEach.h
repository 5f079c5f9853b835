#pragma once
// What the list of calls is written with: a C function needs its arguments spelled out, and only the
// preprocessor can do that from a list.
//
//   KIV_LIST(item, a, b)      item(a), item(b)

#define KIV_LIST(item, ...) __VA_OPT__(KIV_RESCAN(KIV_LIST_STEP(item, __VA_ARGS__)))
#define KIV_LIST_STEP(item, first, ...) \
  item(first) __VA_OPT__(, KIV_LIST_AGAIN KIV_PARENTHESES(item, __VA_ARGS__))
#define KIV_LIST_AGAIN() KIV_LIST_STEP
#define KIV_PARENTHESES ()

// One item for each rescan: up to 27.
#define KIV_RESCAN(...) KIV_RESCAN9(KIV_RESCAN9(KIV_RESCAN9(__VA_ARGS__)))
#define KIV_RESCAN9(...) KIV_RESCAN3(KIV_RESCAN3(KIV_RESCAN3(__VA_ARGS__)))
#define KIV_RESCAN3(...) KIV_RESCAN1(KIV_RESCAN1(KIV_RESCAN1(__VA_ARGS__)))
#define KIV_RESCAN1(...) __VA_ARGS__
