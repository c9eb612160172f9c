#pragma once

#include "standin/desktop/driver.h"

namespace standin {

// One line of text to one call of the driver. Longer results go to `out`, before the answer.
Answer runCommand(Driver& driver, const std::string& line, std::ostream& out);

} // namespace standin
