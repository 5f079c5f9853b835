#pragma once
// Bytes as the tables of conversations have them, and as people type them:
//
//   A5 00         two hexadecimal digits each
//   'ReadBreak'   text
//   00*20         one of them as many times
//   serial        in answers: what the device puts there
//   ..  *         in patterns: any byte; anything up to the end

#include <functional>
#include <string>
#include <string_view>

namespace platform {

/// What a name in an answer stands for.
using ByNames = std::function<std::string(const std::string& name)>;

/// Throws std::invalid_argument for what is none of these.
std::string bytesOf(std::string_view text, const ByNames& named = nullptr);
/// Whether these are the bytes that a pattern describes, all of them.
bool fits(std::string_view pattern, std::string_view bytes);

/// "A5 00", for people.
std::string hex(std::string_view bytes);
/// "A500", as names have them, and back. Throws std::invalid_argument.
std::string plainHex(std::string_view bytes);
std::string fromPlainHex(std::string_view text);

/// What a panel reports of a button: "02". 01 is that it was let go. Throws std::invalid_argument.
std::string buttonReport(const std::string& button);

/// A number in so many bytes, the highest first.
std::string bigEndian(size_t number, int size);
size_t fromBigEndian(std::string_view bytes);

}  // namespace platform
