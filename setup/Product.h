#pragma once
// What the product is called, for C++ and resource scripts alike: nothing but #defines of texts and numbers.
//
// Another model is named here and in the .loc files, which are for the registry. What its printers can do stands in
// driver/settings/pcfg.rc, their print modes in outside/cfg/GetConfigData.cpp, and what the windows offer in
// ui/util/options/options.def.

#define PRODUCT_COMPANY "Vorn"
#define PRODUCT_MODEL "X100 Series"
#define PRODUCT_NAME PRODUCT_COMPANY " " PRODUCT_MODEL
#define PRODUCT_VERSION "1.115.113.0"
#define PRODUCT_VERSION_NUMBERS 1, 115, 113, 0
// Its modules' names begin with it.
#define PRODUCT_PREFIX "vr__"
#define PRODUCT_REGISTRY "Software\\VornInkJet"
// Of the printer it was delivered with: the USB numbers of maker and product.
#define PRODUCT_ID 0x12AB3456
#define PRODUCT_USAGE_FILE "vr__cnt.ini"

#define PRODUCT_PORT_MONITOR PRODUCT_NAME " Port"
