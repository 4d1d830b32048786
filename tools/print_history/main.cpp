// print_history FILE [MESSAGE [OUT]]: prints a recorded match message as a tree, a history queue unless another message
// is named. A file named *.txt holds the message in words and is made by hand; with OUT the message is written there,
// in the other form if the name says so.
#include <google/protobuf/text_format.h>

#include <iostream>
#include <memory>

#include "base/Files.h"
#include "match/protocol/CheatService.pb.h"
#include "match/protocol/HistoryTree.h"
#include "match/protocol/PlayerService.pb.h"

namespace {

using google::protobuf::Message;
using google::protobuf::TextFormat;

std::unique_ptr<Message> MakeMessage(const std::string& name) {
    // The cheats' schema is only known once something of it is used.
    CcgCheat::CheatRequest::descriptor();
    const auto* pool = google::protobuf::DescriptorPool::generated_pool();
    const auto* type = pool->FindMessageTypeByName("CcgRpc." + name);
    if (!type)
        type = pool->FindMessageTypeByName("CcgCheat." + name);
    if (!type)
        return nullptr;
    return std::unique_ptr<Message>(google::protobuf::MessageFactory::generated_factory()->GetPrototype(type)->New());
}

bool IsInWords(const std::string& path) {
    return Files::ExtensionOf(path) == ".txt";
}

bool Read(const std::string& path, Message& message) {
    auto content = Files::Read(path);
    return content &&
           (IsInWords(path) ? TextFormat::ParseFromString(*content, &message) : message.ParseFromString(*content));
}

bool Write(const std::string& path, const Message& message) {
    std::string content;
    if (IsInWords(path))
        TextFormat::PrintToString(message, &content);
    else
        message.SerializeToString(&content);
    return Files::Write(path, content);
}

int Fail(const std::string& text) {
    std::cerr << text << '\n';
    return 1;
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 2 || count > 4)
        return Fail("print_history FILE [MESSAGE [OUT]]");
    std::string path = arguments[1];
    std::string name = count > 2 ? arguments[2] : "HistoryQueue";
    auto message = MakeMessage(name);
    if (!message)
        return Fail("There is no message " + name + ".");
    if (!Read(path, *message))
        return Fail(path + " holds no " + name + ".");
    std::cout << PrintAsTree(*message);
    if (count == 4 && !Write(arguments[3], *message))
        return Fail(std::string(arguments[3]) + " cannot be written.");
    return 0;
}
