#pragma once
// Pictures are drawn, not read: most of a program's are known by no more than their numbers.
//
//   picture = width, height, drawn      5310 PICTURE 75, 23, plate hot "Menu"
//   drawn   = shape [, number]* [hot | down | off]* [text]
//
// The picture's number stands in it unless a text does.

#include <string>

#include "platform/programs/rescomp/Drawing.h"
#include "platform/programs/rescomp/Tokens.h"

namespace rescomp {

class PictureStatement {
public:
  /// Icons and cursors have no size of their own.
  PictureStatement(Tokens& tokens, bool hasSize);

  /// The part says where in its series it stands, from 0 to 1.
  std::string bitmap(int id, double part = 1) const;
  struct Image {
    std::string bytes;
    Point hotspot;
  };
  /// For an icon or a cursor, in any size. Only a text of its own stands in it.
  Image image(Size size) const;

private:
  Shape shape_ = nullptr;
  Order order_;
  bool hasText_ = false;
};

}  // namespace rescomp
