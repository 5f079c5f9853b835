#include "platform/programs/rescomp/Pictures.h"

#include "platform/programs/rescomp/Numbers.h"
#include "platform/text/CodePage.h"

namespace rescomp {

static int takeLength(Tokens& tokens) {
  const auto length = static_cast<int>(takeNumber(tokens));
  if (length < 1 || length > 4096) tokens.fail("a picture has 1 to 4096 pixels across");
  tokens.expect(",");
  return length;
}

PictureStatement::PictureStatement(Tokens& tokens, bool hasSize) {
  if (hasSize) {
    order_.size.width = takeLength(tokens);
    order_.size.height = takeLength(tokens);
  }
  shape_ = findShape(tokens.next().word);
  if (!shape_) tokens.fail('"' + tokens.next().word + "\" is no shape");
  tokens.take();
  while (tokens.takes(",")) order_.numbers.push_back(static_cast<int>(takeNumber(tokens)));
  while (true)
    if (tokens.takes("HOT"))
      order_.isHot = true;
    else if (tokens.takes("DOWN"))
      order_.isDown = true;
    else if (tokens.takes("OFF"))
      order_.isOff = true;
    else
      break;
  hasText_ = tokens.next().kind == Token::kText;
  if (hasText_) order_.text = tokens.text();
}

std::string PictureStatement::bitmap(int id, double part) const {
  Order order = order_;
  if (!hasText_) order.text = platform::toUtf16(std::to_string(id));
  order.part = part;
  Drawing drawing(order);
  shape_(drawing);
  return drawing.packed();
}

PictureStatement::Image PictureStatement::image(Size size) const {
  Order order = order_;
  order.size = size;
  Drawing drawing(order);
  shape_(drawing);
  return {drawing.packedWithMask(), drawing.hotspot};
}

}  // namespace rescomp
