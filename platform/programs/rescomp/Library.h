#pragma once
#include <functional>
#include <string_view>
#include <vector>

#include "platform/modules/ResourceFile.h"
#include "platform/programs/rescomp/Pictures.h"
#include "platform/programs/rescomp/Tokens.h"

namespace rescomp {

/// All that the scripts of one library or program say.
///
///   script   = STRINGTABLE BEGIN (id text | id TO id text)* END
///            | name type what its type needs             (Statements.h)
///            | id PICTURE picture | id TO id PICTURE picture
///            | name ICON drawn | name CURSOR drawn       (Pictures.h)
///            | id CLIP id TO id                          pictures to be shown one after the other
///            | name type BEGIN data END                   any other type, by its name or number
///   name, id = 1041 | IDO_MODEL
class Library {
public:
  /// Throws a Fault.
  void read(std::string_view script);
  /// To be called once, at the end: a series gives its numbers what nothing else defines.
  const platform::ResourceFile& finish();

private:
  using Name = platform::ResourceName;

  void readStrings(Tokens& tokens);
  void readResource(Tokens& tokens);
  void readPictures(Tokens& tokens, WORD first, WORD last);
  std::string addImages(const PictureStatement& drawn, bool isCursor);
  void add(const std::string& place, const Name& type, const Name& name, std::string data);

  platform::ResourceFile file_;
  std::vector<std::function<void()>> series_;
  WORD images_ = 0;  // of icons and cursors, which number them
};

}  // namespace rescomp
