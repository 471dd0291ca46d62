#pragma once

#include <string>

namespace server {

// Tells whoever runs the server what is wrong. Never fails, not even where the console is a file on
// a full disk.
void tell(const std::string& what);

} // namespace server
