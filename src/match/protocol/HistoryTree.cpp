/*
 * Prints a protobuf message as an indented text tree by reflection. Print writes one line with the
 * name and the plain fields, then hands each field that holds messages to PrintParts, which calls
 * Print again one level deeper. A history queue goes to PrintHistory instead, where the
 * indentation also follows the open events. The text gathers in one string, which Take moves out
 * at the end.
 */
#include "match/protocol/HistoryTree.h"

#include <google/protobuf/text_format.h>

#include "match/protocol/HistoryUtilities.h"
#include "match/protocol/PlayerService.pb.h"

namespace {

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

class TreePrinter {
public:
    void Print(const Message& message, std::string_view name, int depth);
    std::string Take() { return std::move(_text); }

private:
    void PrintValues(const Message& message, const FieldDescriptor& field);
    void PrintParts(const Message& message, const FieldDescriptor& field, int depth);
    void PrintHistory(const CcgRpc::HistoryQueue& queue, int depth);

    std::string _text;
};

// A single field counts as one value, so the same loops serve both kinds.
int CountOf(const Message& message, const FieldDescriptor& field) {
    return field.is_repeated() ? message.GetReflection()->FieldSize(message, &field) : 1;
}

void TreePrinter::Print(const Message& message, std::string_view name, int depth) {
    std::vector<const FieldDescriptor*> fields;
    // Lists only fields that are set or not empty, so the others leave no trace in the tree.
    message.GetReflection()->ListFields(message, &fields);
    _text.append(2 * depth, ' ').append(name);
    // Plain values come first because they share the line of the name; nested messages begin lines
    // of their own.
    for (const auto* field : fields) {
        if (!field->message_type())
            PrintValues(message, *field);
    }
    _text += '\n';
    for (const auto* field : fields) {
        if (field->message_type())
            PrintParts(message, *field, depth + 1);
    }
}

void TreePrinter::PrintValues(const Message& message, const FieldDescriptor& field) {
    _text += " " + field.name() + "=";
    for (int i = 0; i < CountOf(message, field); ++i) {
        std::string value;
        // TextFormat wants -1 as the index of a field that is not repeated. A repeated one with 3
        // and 5 prints as "name=3,5".
        google::protobuf::TextFormat::PrintFieldValueToString(message, &field, field.is_repeated() ? i : -1, &value);
        _text += (i > 0 ? "," : "") + value;
    }
}

void TreePrinter::PrintParts(const Message& message, const FieldDescriptor& field, int depth) {
    // Tests the message that holds the field, so the queue's own line is already written here.
    if (const auto* queue = dynamic_cast<const CcgRpc::HistoryQueue*>(&message))
        return PrintHistory(*queue, depth);
    const auto* reflection = message.GetReflection();
    for (int i = 0; i < CountOf(message, field); ++i) {
        Print(field.is_repeated() ? reflection->GetRepeatedMessage(message, &field, i)
                                  : reflection->GetMessage(message, &field),
              field.name(), depth);
    }
}

void TreePrinter::PrintHistory(const CcgRpc::HistoryQueue& queue, int depth) {
    int openEvents = 0;
    for (const auto& item : queue.queue()) {
        // A footer that closes an event gets no line. Without an open event it is printed like
        // other items, and the count stays at 0 or above.
        if (HistoryUtilities::IsFooter(item.type()) && openEvents > 0) {
            --openEvents;
            continue;
        }
        Print(item, "-", depth + openEvents);
        // Raised after printing, so a header at depth 2 has its items at depth 3, and what follows
        // its footer is back at 2.
        openEvents += HistoryUtilities::IsHeader(item.type());
    }
}

}  // namespace

std::string PrintAsTree(const Message& message) {
    TreePrinter printer;
    printer.Print(message, message.GetDescriptor()->name(), 0);
    return printer.Take();
}
