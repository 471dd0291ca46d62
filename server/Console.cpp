/*
 * Writes one prefixed line to stderr and ignores whether that worked.
 */
#include "server/Console.hpp"

#include <cstdio>

namespace server {

void tell(const std::string& what)
{
    std::fputs(("gameserver: " + what + '\n').c_str(), stderr);
}

} // namespace server
