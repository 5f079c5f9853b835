#include "transports/common/protocols/FilterEscCommands.h"

#include <algorithm>

#include "framework/log/Logger.h"
#include "protocols/bytes/ByteReader.h"
#include "protocols/esc/EscCommandFactory.h"

namespace kiv {

void FilterEscCommands::put(const Data& received) {
  input_.consume(0, true);
  input_.append(received);
}

bool FilterEscCommands::next(Data& frame) {
  frame.setAttribute(0);
  while (input_.size() >= EscCommand::kHeaderSize) {
    if (const size_t stray = std::min(textOf(input_).find('\x1B'), input_.size())) {
      skip(stray);
      continue;
    }
    const std::unique_ptr<EscCommand> command =
        EscCommandFactory::makeCommand(Data(input_.data(), EscCommand::kHeaderSize));
    const size_t size = EscCommand::kHeaderSize + command->parameterLength();
    if (input_.size() < size) return false;
    frame.append(input_.data(), size);
    input_.consume(size, false);
    return true;
  }
  return false;
}

void FilterEscCommands::skip(size_t count) {
  log(category::kUtility, kLogDetail, [&] {
    return StringBuilder("FilterEscCommands::doFilterDataStream: discarding ")
           << count << " bytes, data=" << Data(input_.data(), count) << ".";
  });
  input_.consume(count, false);
}

}  // namespace kiv
