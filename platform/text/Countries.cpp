#include "platform/text/Countries.h"

#include <algorithm>
#include <initializer_list>

namespace platform {
namespace {

constexpr struct {
  const char* name;
  std::initializer_list<LCID> locales;
} kCountries[] = {
    {"Albania", {0x41C}},
    {"Algeria", {0x1401}},
    {"Argentina", {0x2C0A}},
    {"Australia", {0xC09}},
    {"Austria", {0xC07}},
    {"Bahrain", {0x3C01}},
    {"Belarus", {0x423}},
    {"Belgium", {0x80C, 0x813}},
    {"Belize", {0x2809}},
    {"Bolivia", {0x400A}},
    {"Brazil", {0x416}},
    {"Bulgaria", {0x402}},
    {"Canada", {0xC0C, 0x1009}},
    {"Caribbean", {0x2409}},
    {"Chile", {0x340A}},
    {"Colombia", {0x240A}},
    {"Costa Rica", {0x140A}},
    {"Croatia", {0x41A}},
    {"Czech Republic", {0x405}},
    {"Denmark", {0x406}},
    {"Dominican Republic", {0x1C0A}},
    {"Ecuador", {0x300A}},
    {"Egypt", {0xC01}},
    {"El Salvador", {0x440A}},
    {"Estonia", {0x425}},
    {"Faeroe Islands", {0x438}},
    {"Finland", {0x40B, 0x81D}},
    {"Former Yugoslav Republic of Macedonia", {0x42F}},
    {"France", {0x40C}},
    {"Germany", {0x407}},
    {"Greece", {0x408}},
    {"Guatemala", {0x100A}},
    {"Honduras", {0x480A}},
    {"Hong Kong S.A.R.", {0xC04}},
    {"Hungary", {0x40E}},
    {"Iceland", {0x40F}},
    {"Indonesia", {0x421}},
    {"Iraq", {0x801}},
    {"Ireland", {0x1809}},
    {"Israel", {0x40D}},
    {"Italy", {0x410}},
    {"Jamaica", {0x2009}},
    {"Japan", {0x411}},
    {"Jordan", {0x2C01}},
    {"Korea", {0x412, 0x812}},
    {"Kuwait", {0x3401}},
    {"Latvia", {0x426}},
    {"Lebanon", {0x3001}},
    {"Libya", {0x1001}},
    {"Liechtenstein", {0x1407}},
    {"Lithuania", {0x427}},
    {"Luxembourg", {0x1007, 0x140C}},
    {"Macau S.A.R.", {0x1404}},
    {"Mexico", {0x80A}},
    {"Morocco", {0x1801}},
    {"Netherlands", {0x413}},
    {"New Zealand", {0x1409}},
    {"Nicaragua", {0x4C0A}},
    {"Norway", {0x414, 0x814}},
    {"Oman", {0x2001}},
    {"Panama", {0x180A}},
    {"Paraguay", {0x3C0A}},
    {"People's Republic of China", {0x804}},
    {"Peru", {0x280A}},
    {"Poland", {0x415}},
    {"Portugal", {0x816}},
    {"Puerto Rico", {0x500A}},
    {"Qatar", {0x4001}},
    {"Romania", {0x418}},
    {"Russia", {0x419}},
    {"Saudi Arabia", {0x401}},
    {"Serbia", {0x81A, 0xC1A}},
    {"Singapore", {0x1004}},
    {"Slovakia", {0x41B}},
    {"Slovenia", {0x424}},
    {"South Africa", {0x436, 0x1C09}},
    {"Spain", {0x403, 0x40A, 0x42D, 0xC0A}},
    {"Sweden", {0x41D}},
    {"Switzerland", {0x807, 0x810, 0x100C}},
    {"Syria", {0x2801}},
    {"Taiwan", {0x404}},
    {"Thailand", {0x41E}},
    {"Trinidad and Tobago", {0x2C09}},
    {"Tunisia", {0x1C01}},
    {"Turkey", {0x41F}},
    {"U.A.E.", {0x3801}},
    {"Ukraine", {0x422}},
    {"United Kingdom", {0x809}},
    {"United States", {0x409}},
    {"Uruguay", {0x380A}},
    {"Venezuela", {0x200A}},
    {"Viet Nam", {0x42A}},
    {"Yemen", {0x2401}},
};

}  // namespace

const char* countryOf(LCID locale) {
  for (const auto& country : kCountries)
    if (std::ranges::find(country.locales, locale) != country.locales.end()) return country.name;
  return nullptr;
}

}  // namespace platform
