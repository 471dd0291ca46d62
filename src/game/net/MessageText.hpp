#pragma once

#include <google/protobuf/message.h>

#include <cstddef>
#include <string>

// The beginning of a message as the log shows it: one "name: value" after the other, with a mask in
// place of whatever opens an account or is worth money. Large messages cost no more than small
// ones.
std::string logText(const google::protobuf::Message& message, std::size_t bytes = 1024);
