#include "platform/programs/rescomp/Library.h"

#include "platform/programs/rescomp/Bytes.h"
#include "platform/programs/rescomp/Numbers.h"
#include "platform/programs/rescomp/Pictures.h"
#include "platform/programs/rescomp/Statements.h"
#include "platform/text/CodePage.h"

namespace rescomp {
namespace {

const struct {
  std::string_view word;
  LPCSTR type;
  std::string (*take)(Tokens& tokens);
} kTypes[] = {
    {"DIALOG", RT_DIALOG, takeDialog},
    {"RCDATA", RT_RCDATA, takeData},
    {"VERSIONINFO", RT_VERSION, takeVersion},
};

/// 1 TO 546, or one number.
struct Series {
  WORD first;
  WORD last;

  explicit Series(Tokens& tokens)
      : first(takeId(tokens)), last(tokens.takes("TO") ? takeId(tokens) : first) {}
  static WORD takeId(Tokens& tokens) { return static_cast<WORD>(takeNumber(tokens)); }
};

platform::ResourceName takeName(Tokens& tokens) {
  const Token& token = tokens.next();
  if (token.kind == Token::kNumber || findConstant(token.word)) return static_cast<WORD>(takeNumber(tokens));
  if (token.kind == Token::kSign || token.kind == Token::kEnd) tokens.failExpecting("a name");
  return tokens.take().word.c_str();
}

std::string toText(const platform::ResourceName& name) {
  return name.isNumber() ? std::to_string(name.key()) : name.text();
}

/// The numbers of the pictures.
std::string takeClip(Tokens& tokens) {
  Bytes clip;
  const Series pictures(tokens);
  for (int id = pictures.first; id <= pictures.last; ++id) clip.add(static_cast<WORD>(id));
  return clip;
}

}  // namespace

void Library::read(std::string_view script) {
  for (Tokens tokens(script); !tokens.atEnd();)
    tokens.takes("STRINGTABLE") ? readStrings(tokens) : readResource(tokens);
}

const platform::ResourceFile& Library::finish() {
  for (auto& fill : series_) fill();
  series_.clear();
  return file_;
}

void Library::add(const std::string& place, const Name& type, const Name& name, std::string data) {
  if (!file_.add(type, name, std::move(data))) throw Fault{place, toText(name) + " is there twice"};
}

void Library::readStrings(Tokens& tokens) {
  for (tokens.expect("BEGIN"); !tokens.takes("END");) {
    const std::string place = tokens.next().place;
    const Series ids(tokens);
    tokens.takes(",");
    std::u16string text = tokens.text();
    if (ids.first == ids.last) {
      if (!file_.addString(ids.first, text))
        throw Fault{place, "string " + std::to_string(ids.first) + " is there twice"};
      continue;
    }
    series_.push_back([this, ids, text = text + u' '] {
      for (int id = ids.first; id <= ids.last; ++id)
        file_.addString(static_cast<WORD>(id), text + platform::toUtf16(std::to_string(id)));
    });
  }
}

void Library::readResource(Tokens& tokens) {
  const std::string place = tokens.next().place;
  const Name name = takeName(tokens);
  const auto id = static_cast<WORD>(name.isNumber() ? name.key() : 0);
  if (id && tokens.takes("TO")) {
    const auto last = static_cast<WORD>(takeNumber(tokens));
    tokens.expect("PICTURE");
    return readPictures(tokens, id, last);
  }
  if (id && tokens.takes("PICTURE"))
    return add(place, RT_BITMAP, name, PictureStatement(tokens, true).bitmap(id));
  if (tokens.takes("CLIP")) return add(place, "AVI", name, takeClip(tokens));
  for (bool isCursor : {false, true})
    if (tokens.takes(isCursor ? "CURSOR" : "ICON")) {
      const PictureStatement drawn(tokens, false);
      return add(place, isCursor ? RT_GROUP_CURSOR : RT_GROUP_ICON, name, addImages(drawn, isCursor));
    }
  for (auto& known : kTypes)
    if (tokens.takes(known.word)) return add(place, known.type, name, known.take(tokens));
  const Name type = takeName(tokens);
  if (!tokens.nextIs("BEGIN")) tokens.fail("rescomp cannot make a " + toText(type) + " from this");
  add(place, type, name, takeData(tokens));
}

void Library::readPictures(Tokens& tokens, WORD first, WORD last) {
  series_.push_back([this, first, last, picture = PictureStatement(tokens, true)] {
    for (int id = first; id <= last; ++id)
      file_.add(RT_BITMAP, static_cast<WORD>(id),
                picture.bitmap(id, (id - first) / std::max(1.0, last - first + 0.0)));
  });
}

// An icon is a list of the images that it has, one a size; they are resources of their own.
std::string Library::addImages(const PictureStatement& drawn, bool isCursor) {
  const std::vector<int> sizes = isCursor ? std::vector{32} : std::vector{32, 16};
  Bytes group;
  for (size_t part : {size_t{0}, size_t{1} + isCursor, sizes.size()}) group.add(static_cast<WORD>(part));
  for (int size : sizes) {
    auto [bytes, hotspot] = drawn.image({size, size});
    if (isCursor) {
      Bytes head;
      head.add(static_cast<WORD>(hotspot.x));
      head.add(static_cast<WORD>(hotspot.y));
      bytes = head + bytes;
      group.add(static_cast<WORD>(size));
      group.add(static_cast<WORD>(size * 2));  // its mask counts
    } else {
      for (int part : {size, size, 0, 0}) group.add(static_cast<BYTE>(part));
    }
    group.add(WORD{1});  // planes
    group.add(WORD{8});  // bits
    group.add(static_cast<DWORD>(bytes.size()));
    group.add(++images_);
    file_.add(isCursor ? RT_CURSOR : RT_ICON, images_, bytes);
  }
  return group;
}

}  // namespace rescomp
