#pragma once

#include <filesystem>
#include <vector>

namespace server {

// The archives that bring a client from one version of the resources to the newest, in order. They
// are named by version: 5.zip brings the resources to version 5.
std::vector<int> updatesSince(int version, const std::filesystem::path& folder);

} // namespace server
