// desk [TITLE VERB...]     sees and does at a shell what a person does at the windows; desk --help lists the verbs

#include <cstdio>
#include <exception>
#include <span>
#include <string>

#include "platform/computer/Desk.h"
#include "platform/gui/screen/Screens.h"
#include "platform/include/winbase.h"
#include "platform/text/CodePage.h"

using namespace platform;

namespace {

constexpr char kHelp[] =
    "desk                          lists the windows of all your programs, with their controls\n"
    "desk picture FILE             all that can be seen, as PNG\n"
    "desk TITLE [VERB WORDS]...    works in the window of that title, or with \"\" in the one in front:\n"
    "                              desk \"Add Port\" type 1000 Office click OK\n"
    "desk stay                     your programs without a display ask their questions as long as this runs; "
    "otherwise a\n"
    "                              dialog that nobody could answer gives up at once\n"
    "desk display                  succeeds when windows can be shown on the display\n"
    "\n"
    "A control is meant by its number or by its text.\n";

void say(const std::string& text) {
  puts(toUtf8(text).c_str());
}

/// A control by its number, if it is one.
ControlName control(const std::string& word) {
  const bool isNumber = !word.empty() && word.find_first_not_of("0123456789") == word.npos;
  return isNumber ? ControlName(std::stoi(word)) : ControlName(word);
}

using Words = std::span<const std::string>;
constexpr struct Verb {
  const char* name;
  size_t count;
  const char* words;
  const char* help;
  void (*act)(DeskWindow& window, Words words);
} kVerbs[] = {
    {"click", 1, "CONTROL", "", [](auto& window, Words words) { window.click(control(words[0])); }},
    {"double", 1, "CONTROL", "clicks twice",
     [](auto& window, Words words) { window.doubleClick(control(words[0])); }},
    {"right", 1, "CONTROL", "clicks with the right button",
     [](auto& window, Words words) { window.rightClick(control(words[0])); }},
    {"at", 2, "X Y", "clicks there, from the window's upper left corner",
     [](auto& window, Words words) { window.clickAt(std::stoi(words[0]), std::stoi(words[1])); }},
    {"hover", 1, "CONTROL", "moves the mouse there",
     [](auto& window, Words words) { window.hover(control(words[0])); }},
    {"type", 2, "CONTROL TEXT", "replaces what is there",
     [](auto& window, Words words) { window.type(control(words[0]), words[1]); }},
    {"key", 1, "NAME", "Enter, Alt+D, Ctrl+Shift+Tab, F1 ...",
     [](auto& window, Words words) { window.key(words[0]); }},
    {"choose", 2, "CONTROL ROW", "in a list, a combo box or among tabs",
     [](auto& window, Words words) { window.choose(control(words[0]), words[1]); }},
    {"text", 1, "CONTROL", "prints it",
     [](auto& window, Words words) { say(window.text(control(words[0]))); }},
    {"picture", 1, "FILE", "of this window, as PNG",
     [](auto& window, Words words) { window.picture(toUtf8(words[0])); }},
    {"close", 0, "", "by its close box", [](auto& window, Words) { window.close(); }},
};

void help() {
  fputs(kHelp, stdout);
  for (auto& verb : kVerbs) printf("  %-8s %-14s %s\n", verb.name, verb.words, verb.help);
}

void work(DeskWindow window, Words words) {
  while (!words.empty()) {
    const Verb* verb = std::begin(kVerbs);
    while (verb != std::end(kVerbs) && verb->name != words[0]) ++verb;
    if (verb == std::end(kVerbs)) throw std::runtime_error("nobody can " + words[0] + "; see desk --help");
    words = words.subspan(1);
    if (words.size() < verb->count)
      throw std::runtime_error(std::string(verb->name) + " takes " + verb->words);
    verb->act(window, words.first(verb->count));
    words = words.subspan(verb->count);
  }
}

int run(Words words) {
  if (words.empty()) return fputs(toUtf8(Desk().list()).c_str(), stdout), 0;
  const std::string& first = words[0];
  if (first == "--help") return help(), 0;
  if (first == "display") {
    const auto* screen = screen::ownScreen();
    return !screen || !screen->hasPerson();
  }
  if (first == "picture" && words.size() == 2) return Desk().picture(words[1]), 0;
  Desk desk;
  if (first == "stay") {
    puts("here");
    fflush(stdout);
    Sleep(INFINITE);
  }
  work(first.empty() ? desk.window() : desk.window(first), words.subspan(1));
  return 0;
}

}  // namespace

int main(int count, char** given) {
  std::vector<std::string> words;
  for (int i = 1; i < count; ++i) words.push_back(fromUtf8(given[i]));
  try {
    return run(words);
  } catch (const std::exception& trouble) {
    fprintf(stderr, "desk: %s\n", toUtf8(trouble.what()).c_str());
    return 1;
  }
}
