/*
 * Makes, shares, names and compares the messages of a history. A queue lives on an arena that its
 * pointer owns, and the items handed out from it keep all of that memory alive. Two items are
 * compared by the fields filled in each, less those set aside.
 */
#include "match/protocol/HistoryUtilities.h"

#include <google/protobuf/util/message_differencer.h>

#include "match/protocol/PlayerService.pb.h"

namespace HistoryUtilities {

namespace {

using FieldList = std::vector<const google::protobuf::FieldDescriptor*>;

FieldList FilledFields(const CcgRpc::HistoryItem& item, std::initializer_list<int> setAside) {
    FieldList fields;
    item.GetReflection()->ListFields(item, &fields);
    std::erase_if(fields, [&](const auto* field) { return std::ranges::count(setAside, field->number()) > 0; });
    return fields;
}

}  // namespace

// Letters are lowered but never raised: "A_BC" gives "ABc" and "ab_c" gives "abc".
std::string NameOf(std::string_view constant) {
    std::string name;
    bool beginsWord = true;
    for (char letter : constant) {
        if (letter != '_')
            name += beginsWord ? letter : static_cast<char>(std::tolower(letter));
        beginsWord = letter == '_';
    }
    return name;
}

std::string NameOf(CcgRpc::HistoryType type) {
    return NameOf(CcgRpc::HistoryType_Name(type));
}

std::shared_ptr<CcgRpc::HistoryQueue> NewQueue() {
    auto arena = std::make_shared<google::protobuf::Arena>();
    // The pointer owns the arena but points at the queue, which goes with the arena and is never
    // deleted by itself.
    return {arena, google::protobuf::Arena::CreateMessage<CcgRpc::HistoryQueue>(arena.get())};
}

std::vector<std::shared_ptr<CcgRpc::HistoryItem>> ShareItems(const std::shared_ptr<CcgRpc::HistoryQueue>& queue) {
    std::vector<std::shared_ptr<CcgRpc::HistoryItem>> items;
    for (auto& item : *queue->mutable_queue())
        items.emplace_back(queue, &item);
    return items;
}

bool AreEqual(const CcgRpc::HistoryItem& a, const CcgRpc::HistoryItem& b, std::initializer_list<int> setAside) {
    if (&a == &b)
        return true;
    // Decides even when the number of the type field is set aside.
    if (a.type() != b.type())
        return false;
    google::protobuf::util::MessageDifferencer differencer;
    // A field filled in only one of the items stands in only one list and makes them differ.
    return differencer.CompareWithFields(a, b, FilledFields(a, setAside), FilledFields(b, setAside));
}

}  // namespace HistoryUtilities
