#pragma once
#include <map>

#include "framework/VisitorManager.h"
#include "transports/vud3/Vud3Visitor.h"

namespace kiv {

/// Hands out copies of the visitors in Vud3Visitors.h, and for any other name one that does nothing and answers 1. Any thread
/// may ask.
class Vud3VisitorManager : public VisitorManager {
public:
  static Vud3VisitorManager& getInstance();
  static void destroyInstance();

  Visitor* doGet(const std::string& name) override;

private:
  Vud3VisitorManager();
  template <class Own>
  void add();

  std::map<std::string, std::unique_ptr<const Vud3Visitor>> visitors_;  // never changes
};

}  // namespace kiv
