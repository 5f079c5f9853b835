// rescomp OUT SCRIPT...      makes one library's resources from its scripts
//
// The scripts come out of the compiler's preprocessor. OUT is a section for a module with code when it ends in ".res",
// else a module without code. Nothing is written when a script has a fault, which is told as FILE:LINE: SENTENCE.

#include <cstdio>
#include <exception>
#include <fstream>
#include <iterator>

#include "platform/programs/rescomp/Library.h"

static std::string readFile(const char* path) {
  std::ifstream file(path, std::ios::binary);
  if (!file) throw rescomp::Fault{path, "cannot be read"};
  return {std::istreambuf_iterator<char>(file), {}};
}

int main(int count, char** words) try {
  if (count < 3) {
    std::fprintf(stderr, "rescomp OUT SCRIPT...\n");
    return 2;
  }
  const std::string out = words[1];
  rescomp::Library library;
  for (int i = 2; i < count; ++i) library.read(readFile(words[i]));
  const auto& resources = library.finish();
  if (!out.ends_with(".res")) {
    resources.write(out);
  } else if (std::ofstream file(out, std::ios::binary); !(file << resources.section()).flush()) {
    throw rescomp::Fault{out, "cannot be written"};
  }
  return 0;
} catch (const rescomp::Fault& fault) {
  std::fprintf(stderr, "%s: %s\n", fault.place.c_str(), fault.sentence.c_str());
  return 1;
} catch (const std::exception& error) {
  std::fprintf(stderr, "rescomp: %s\n", error.what());
  return 1;
}
