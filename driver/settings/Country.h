#pragma once

namespace kiv {

/// What follows from the country that the user lives in.
struct Country {
  bool usesLetter;  // and inches; all others use A4 and millimetres
  int region;       // whose papers are sold there: 1 America, 2 Europe and its neighbours, 3 the Far East

  /// By the number under which one telephones it.
  static Country get(int code);
  static Country ofUser();
};

}  // namespace kiv
