/*
 * Finds the numbered archives newer than a client's version, in ascending order.
 */
#include "server/Updates.hpp"

#include <algorithm>
#include <charconv>
#include <string>

namespace server {

std::vector<int> updatesSince(int version, const std::filesystem::path& folder)
{
    std::vector<int> updates;
    if (!std::filesystem::is_directory(folder)) return updates;
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
        const auto name = file.path().filename().string();
        int number = 0;
        const auto end = std::from_chars(name.data(), name.data() + name.size(), number).ptr;
        // What follows the digits must be exactly .zip, so 5.zip.tmp and abc.zip are passed over.
        if (std::string_view(end) == ".zip" && number > version) updates.push_back(number);
    }
    // Directory iteration has no guaranteed order.
    std::ranges::sort(updates);
    return updates;
}

} // namespace server
