/*
 * Checks the wire format of the match messages byte by byte, in both directions. The first test
 * writes each message of a table, compares the bytes with literal ones, then reads those bytes
 * into an empty message and compares the texts. The second feeds in bytes that this code would not
 * write itself, but that a protobuf reader has to accept.
 */
#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

#include "match/protocol/CheatService.pb.h"
#include "match/protocol/PlayerService.pb.h"

namespace {

using google::protobuf::Message;
using google::protobuf::TextFormat;

// Takes ints, since 0xff in a list of char would be a narrowing error. Built from a range, the
// string also keeps zero bytes.
std::string Bytes(std::initializer_list<int> values) {
    return std::string(values.begin(), values.end());
}

template <class M>
M FromWords(const std::string& words) {
    M message;
    EXPECT_TRUE(TextFormat::ParseFromString(words, &message)) << words;
    return message;
}

// A negative int32 is widened to 64 bits before it is written, so -1 takes ten bytes: nine with
// seven set bits each, and one for the last bit.
const std::string MinusOne = Bytes({0xff, 0xff, 0xff, 0xff, 0xff, 0xff, 0xff, 0xff, 0xff, 0x01});

TEST(Messages, TravelAsTheOtherEndExpects) {
    struct Case {
        // Refers to a temporary, which lives as long as the array because the braces bind it
        // directly. A constructor in Case would end that.
        const Message& Message;
        std::string Expected;
    };
    // A tag is the field number times 8 plus the wire type: field 17 gives 136, written as 0x88
    // 0x01. The mask 33554432 is 2^25, so three groups of seven bits are empty and the fourth
    // holds 2^4, 0x10.
    const Case cases[] = {
        {CcgRpc::HistoryItem(), ""},
        {CcgRpc::Heartbeat(), ""},
        {FromWords<CcgRpc::HistoryCard>("card_net_uid: 1"), Bytes({0x08, 0x01})},
        {FromWords<CcgRpc::HistoryCard>("override_card_id: 1"), Bytes({0x88, 0x01, 0x01})},
        {FromWords<CcgRpc::HistoryCard>("componentCards {}"), Bytes({0xe2, 0x01, 0x00})},
        {FromWords<CcgRpc::CardCommandState>("card_net_uid: 5"), Bytes({0x08, 0x05})},
        {FromWords<CcgRpc::CardCommandState>("valid_card_command_mask: 33554432"),
         Bytes({0x18, 0x80, 0x80, 0x80, 0x10})},
        {FromWords<CcgRpc::CardCommandState>("lane_targets: [MY_LEFT_LANE, ALL_LEFT_LANES]"),
         Bytes({0x52, 0x02, 0x01, 0x06})},
        {FromWords<CcgRpc::Decision>("command_uid: 7 type: NO_COMMAND"), Bytes({0x08, 0x07, 0x10, 0x05})},
        {FromWords<CcgRpc::Decision>("lane_index: -1 position_index: -1"), "\x30" + MinusOne + "\x38" + MinusOne},
        {FromWords<CcgRpc::InputVisualization>("drag_lane_index: 1"), Bytes({0x38, 0x01})},
        {FromWords<CcgRpc::OpponentCardCommandList>("list_uid: 1"), Bytes({0x28, 0x01})},
        {FromWords<CcgCheat::CheatRequest>("type: PAUSE"), Bytes({0x08, 0x01})},
    };
    for (const auto& [message, expected] : cases) {
        EXPECT_EQ(message.SerializeAsString(), expected) << message.ShortDebugString();
        // New() makes an empty message of the same type, which the caller has to delete.
        std::unique_ptr<Message> back(message.New());
        EXPECT_TRUE(back->ParseFromString(expected));
        EXPECT_EQ(back->ShortDebugString(), message.ShortDebugString());
    }
}

TEST(Messages, ReadWhatOtherWritersMayWrite) {
    // Each number of a list by itself, not all in one piece.
    CcgRpc::HistoryCard card;
    // 0x38 is field 7 as a single number; a packed list would begin with 0x3a and a length.
    ASSERT_TRUE(card.ParseFromString(Bytes({0x38, 0x03, 0x38, 0x04})));
    EXPECT_EQ(card.ShortDebugString(), "affected_attribute_name: 3 affected_attribute_name: 4");

    // A type and a field that nobody here knows.
    CcgRpc::HistoryItem item;
    // 0xe7 0x07 is 103 + 7 * 128 = 999, a type without a name. 0xc0 0x3e is 8000, the tag of field
    // 1000, which must not make the parsing fail.
    ASSERT_TRUE(item.ParseFromString(Bytes({0x08, 0xe7, 0x07, 0xc0, 0x3e, 0x01})));
    EXPECT_EQ(item.type(), 999);
}

}  // namespace
