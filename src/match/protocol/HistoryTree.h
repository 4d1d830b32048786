#pragma once

#include <string>

namespace google::protobuf {
class Message;
}

// Any message as indented text, one line for each part. The items of a match's history stand below the events that
// they belong to.
std::string PrintAsTree(const google::protobuf::Message& message);
