#pragma once

namespace kiv {

/// The user's locale, "00000409", in at least 9 characters and its language, "ENGLISH", in at least 17. Answers the
/// language's number. driver/settings/LocaleLanguage.h says more.
int Get32CountryLanguage(char* locale, char* language);

/// "0409" becomes "1033", in at least 11 characters. Modern Spanish is taken for the traditional one; what is no
/// hexadecimal number is 0.
void GetDecimalLangID(const char* hexadecimal, char* decimal);

}  // namespace kiv
