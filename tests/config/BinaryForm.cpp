/*
 * Tests the binary form of the configuration in both directions. `Filler` walks the class
 * information and fills objects with values, which are written, read and compared.
 * `ForeignContent` instead puts together by hand a file in the platform's own layout, so the
 * reader is also tested against bytes that our writer did not make. The tests for damage alter
 * such bytes and tell by `FaultOf` whether reading gave content or an error.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <random>

#include "base/Json.h"
#include "base/Values.h"
#include "config/GameConfiguration.h"
#include "config/binary/BinaryReader.h"
#include "config/binary/BinaryRecords.h"
#include "config/binary/BinaryWriter.h"

namespace {

// Gives every field that the form keeps a value of its own.
class Filler {
public:
    // Fields marked `NotBinary` are passed over, since they would be lost on the way and the
    // comparison after loading would fail. `depth` counts the records around this one and ends the
    // descent.
    void FillObject(const ClassInfo& info, void* object, int depth) {
        for (const Field& field : info.Fields()) {
            if (!(field.Flags & NotBinary))
                Fill(*field.Type, field.In(object), depth);
        }
    }

private:
    void Fill(const FieldType& type, void* value, int depth) {
        int64_t number = ++_number;
        switch (type.Kind) {
            case FieldKind::Bool:
            case FieldKind::Integer:
                // One-byte fields get just the lowest bit, so number 7 becomes 1, while a wider
                // signed field gets -7 and so tests the sign, too.
                Values::SetInteger(type, value, type.Size == 1 ? number & 1 : -number * type.Signed);
                return;
            case FieldKind::Float:
                // Quarters have an exact binary form, so number 7 becomes 1.75 and comes back
                // without rounding.
                return Values::SetFloat(type, value, static_cast<double>(number) / 4);
            // The "ë" takes two bytes in UTF-8, so a length counted in letters instead of bytes
            // would show.
            case FieldKind::Text:
                *static_cast<std::string*>(value) = "tëxt " + std::to_string(number);
                return;
            case FieldKind::Enumeration:
                Values::SetInteger(type, value, type.Enumeration().Members().back().Value);
                return;
            case FieldKind::Record:
                return FillObject(type.Class(), value, depth + 1);
            case FieldKind::Pointer:
                return FillPointer(type, value, depth);
            case FieldKind::List:
                // Two entries show whether the order is kept. Deeper than 4 the lists stay empty,
                // or classes that contain each other would fill without end.
                type.List->Resize(value, depth > 4 ? 0 : 2);
                for (size_t i = 0; i < type.List->Size(value); i++)
                    Fill(*type.Element, static_cast<char*>(type.List->Data(value)) + i * type.Element->Size, depth);
                return;
            case FieldKind::Map:
                // The key is filled inside the callback, before the entry goes in; `Insert` then
                // gives the place of the value, which is filled next.
                Fill(*type.Element, type.Map->Insert(value, [&](void* key) { Fill(*type.Key, key, depth); }), depth);
                return;
            default:
                FAIL() << "no class of content has such a field";
        }
    }

    // Takes another class each time where several fit.
    void FillPointer(const FieldType& type, void* pointer, int depth) {
        std::vector<const ClassInfo*> fitting;
        for (const ClassInfo* info : ClassInfo::All()) {
            if (info->CanCreate() && info->Is(type.Class()))
                fitting.push_back(info);
        }
        // Null ends the descent below depth 4, and also stands where no class can be created for
        // the pointer.
        if (depth > 4 || fitting.empty())
            return type.Pointer->Set(pointer, nullptr);
        // The running number picks the class: with three that fit, number 7 takes the one at index
        // 1. Different fields of one base type thus come to hold different classes.
        Ptr<Record> record = fitting[static_cast<size_t>(++_number) % fitting.size()]->CreateRecord();
        type.Pointer->Set(pointer, record.Get());
        FillObject(record->GetClass(), record.Get(), depth + 1);
    }

    // Shared by the whole walk and raised before each use, so later fields get other numbers than
    // earlier ones.
    int64_t _number = 0;
};

Ptr<GameConfiguration> FullContent() {
    auto content = Make<GameConfiguration>();
    Filler().FillObject(content->GetClass(), content.Get(), 0);
    return content;
}

// The bytes as they lie in memory. The form stores numbers with the lowest byte first, so this
// suits machines that do the same: 2 becomes 02 00 00 00.
std::string Int(int32_t number) {
    return {reinterpret_cast<const char*>(&number), sizeof number};
}

// One byte holds the length, which is enough up to 127; longer texts would need a length of
// several bytes.
std::string Name(std::string_view text) {
    return static_cast<char>(text.size()) + std::string(text);
}

std::string Begin(BinaryRecord record, int32_t id) {
    return static_cast<char>(record) + Int(id);
}

std::string Names(std::initializer_list<std::string_view> names) {
    std::string text = Int(static_cast<int32_t>(names.size()));
    for (std::string_view name : names)
        text += Name(name);
    return text;
}

// Two quests and an effect in the layout of the platform's own writer: objects stand one after another and refer to
// each other, lists have room for more than they hold, a map's class tells the types of its members.
std::string ForeignContent() {
    using enum BinaryRecord;
    constexpr std::string_view Pair = "System.Collections.Generic.KeyValuePair`2[[System.Int32, a],[System.String, a]]";
    auto referTo = [](int32_t id) { return Begin(Reference, id); };
    auto arrayOf = [](int32_t id, int32_t length) {
        return Begin(Array, id) + '\0' + Int(1) + Int(length) + static_cast<char>(BinaryType::SystemClass) + Name("x");
    };
    // Object 1 is the configuration and refers ahead to list 3 and map 4. The list says it holds
    // 2, but its array 5 has room for 1'000'000: two references to quest 8 and a run of 999'998
    // empty places. Map 4 refers to comparer 6 and to array 7 with one pair.
    // `RefusesDamagedContent` looks for these very bytes, so a change here must be matched there.
    return Begin(Header, 1) + Int(-1) + Int(1) + Int(0) + Begin(Library, 2) + Name("Game") + Begin(Class, 1) +
           Name("QUVRA.GameConfiguration") + Names({"Quests", "CardFxDefinitionLookups"}) + Int(2) + referTo(3) +
           referTo(4) + Begin(SystemClass, 3) + Name("System.Collections.Generic.List`1[[QUVRA.Quest, Game]]") +
           Names({"_items", "_size", "_version"}) + referTo(5) + Int(2) + Int(77) + Begin(SystemClassWithTypes, 4) +
           Name("System.Collections.Generic.Dictionary`2[[...]]") + Names({"Comparer", "KeyValuePairs"}) +
           std::string(2, static_cast<char>(BinaryType::Object)) + referTo(6) + referTo(7) + arrayOf(5, 1'000'000) +
           referTo(8) + referTo(8) + Begin(NoneRun, 999'998) + Begin(SystemClass, 6) + Name("Elsewhere.Comparer") +
           Names({}) + arrayOf(7, 1) + Begin(SystemClass, -9) + Name(Pair) + Names({"key", "value"}) + Int(5) +
           Begin(Text, 10) + Name("flames") + Begin(Class, 8) + Name("QUVRA.Quest") +
           Names({"QuestRank", "QuestType"}) + Int(2) + Int(3) + Begin(Class, -11) + Name("QUVRA.QuestType") +
           Names({"value__"}) + Int(2) + Int(4) + static_cast<char>(End);
}

Ptr<GameConfiguration> SmallContent() {
    auto content = Make<GameConfiguration>();
    auto set = Make<CardSet>();
    set->Cards = {Make<Card>()};
    // Starting at depth 3 keeps the card small: records behind pointers go two levels further
    // before null ends them.
    Filler().FillObject(Card::StaticClass(), set->Cards[0].Get(), 3);
    // The same set twice, so that the bytes to be damaged also contain a reference to a shared
    // object.
    content->CardCollection = {set, set};
    content->CardFxDefinitionLookups[3] = "flames";
    return content;
}

void Damage(std::string& bytes, std::mt19937& chance) {
    // `bytes` must not be empty, as its size is a divisor. No case below shortens it, so repeated
    // damage is fine.
    size_t place = chance() % bytes.size();
    size_t length = std::min<size_t>(chance() % 16, bytes.size() - place);
    // Chosen so that `length` bytes fit behind it: of 100 bytes with a length of 5, it is at most
    // 95.
    size_t other = chance() % (bytes.size() - length + 1);
    switch (chance() % 5) {
        case 0:
            bytes[place] = static_cast<char>(chance());
            return;
        case 1:
            bytes[place] = static_cast<char>(bytes[place] ^ (1 << chance() % 8));
            return;
        case 2: {
            // Numbers at the borders of what a count or id can be. The smallest is written as a
            // difference because its positive form does not fit into 32 bits.
            constexpr int32_t Telling[] = {0, 1, -1, 8, 0x7FFFFFFF, -0x7FFFFFFF - 1, 100'000};
            std::string number = Int(Telling[chance() % std::size(Telling)]);
            // Near the end fewer than four bytes are replaced by four, so the text may grow by up
            // to three.
            bytes.replace(place, std::min<size_t>(4, bytes.size() - place), number);
            return;
        }
        case 3:
            bytes.replace(place, length, bytes.substr(other, length));
            return;
        default:
            bytes.insert(place, bytes.substr(other, length));
    }
}

// Only `std::runtime_error` counts as a proper refusal. Another exception passes through and fails
// the test.
std::string FaultOf(const std::string& bytes) {
    try {
        ReadBinaryForm<GameConfiguration>(bytes);
        return "none";
    } catch (const std::runtime_error& error) {
        return error.what();
    }
}

}  // namespace

TEST(BinaryForm, ReadsWhatThePlatformWrites) {
    auto content = ReadBinaryForm<GameConfiguration>(ForeignContent());
    ASSERT_EQ(content->Quests.size(), 2);
    // The same object, not two equal ones: both entries refer to one quest.
    EXPECT_EQ(content->Quests[0], content->Quests[1]);
    EXPECT_EQ(content->Quests[0]->QuestRank, 3);
    // The foreign layout writes an enumeration as an object of its own with the single field
    // `value__`, which the reader must unpack.
    EXPECT_EQ(content->Quests[0]->QuestType, QuestType::Hidden);
    EXPECT_EQ(*content->CardFxDefinitionLookups.Find(5), "flames");
}

TEST(BinaryForm, RefusesDamagedContent) {
    // `Right` is a piece of the sound file and `Wrong` takes its place. A count of 1'000'001
    // exceeds the array of 1'000'000, while 900'000 fits it but not the bytes of the file. A run
    // of 999'999 after two entries is one too many for the array.
    struct {
        std::string Right;
        std::string Wrong;
        std::string_view Fault;
    } cases[] = {
        // The list holds 2 quests; 77 is its version.
        {Int(2) + Int(77), Int(1'000'001) + Int(77), "fewer entries than it says"},
        {Int(2) + Int(77), Int(900'000) + Int(77), "more entries than there are bytes"},
        {Int(2) + Int(77), Int(-1) + Int(77), "a negative count"},
        {Int(999'998), Int(999'999), "a run of empty entries does not fit"},
        {Begin(BinaryRecord::Reference, 4), Begin(BinaryRecord::Reference, 40), "there is no object 40"},
        {Begin(BinaryRecord::Reference, 4), Begin(BinaryRecord::Reference, 8), "expected a map"},
        {Begin(BinaryRecord::Reference, 8), Begin(BinaryRecord::Reference, 1), "expected a Quest"},
        {Name("QUVRA.Quest"), Name("QUVRA.Guest"), "there is no class QUVRA.Guest"},
        {Name("QUVRA.Quest"), Name("QUVRA.TitleData"), "TitleData has no field QuestRank"},
        {Name("flames"), '\x7F' + std::string("flames"), "ends too early"},
        {Name("QUVRA.Quest") + Names({"QuestRank", "QuestType"}), Name("QUVRA.Quest") + Names({"value__"}),
         "expected a Quest"},
        {Name("QUVRA.GameConfiguration"), Name("QUVRA.CardFxLookupData"), "CardFxLookupData has no field Quests"},
    };
    for (auto& [right, wrong, fault] : cases) {
        std::string bytes = ForeignContent();
        // Replaces the first occurrence. If `Right` is not in the file, `replace` throws, so a
        // case cannot pass unnoticed after the layout has changed.
        bytes.replace(bytes.find(right), right.size(), wrong);
        std::string found = FaultOf(bytes);
        EXPECT_NE(found.find(fault), std::string::npos) << "expected " << fault << ", not " << found;
    }
    // An undamaged file is refused as well when its outermost object is of another class than the
    // caller asked for.
    EXPECT_NE(FaultOf(WriteBinaryForm(Quest())).find("expected a GameConfiguration"), std::string::npos);
}

TEST(BinaryForm, RefusesRecordsThatHoldThemselves) {
    auto definition = Make<CardDefinition>();
    auto aura = Make<Aura>();
    aura->EnchantmentsToApply.resize(1);
    // The aura grants itself, which closes the ring. Writing still comes to an end; it is the
    // reader that must refuse.
    aura->EnchantmentsToApply[0].Enchantment->GrantedAuras = {aura};
    GameConfiguration content;
    content.CardDefinitions = {definition};
    definition->Auras = {aura};
    EXPECT_NE(FaultOf(WriteBinaryForm(content)).find("nested too deeply"), std::string::npos);
    // A ring of records would never be freed.
    aura->EnchantmentsToApply.clear();
}

// The content network is not trusted. A longer run: CARDCLIENT_DAMAGED_FILES=1000000.
TEST(BinaryForm, SurvivesDamage) {
    const char* wanted = std::getenv("CARDCLIENT_DAMAGED_FILES");
    const std::string originals[] = {ForeignContent(), WriteBinaryForm(*SmallContent())};
    std::mt19937 chance(7);
    int readable = 0;
    // A value that is no number makes `atoi` give 0, and the check for readable files then fails
    // instead of passing without a run.
    int count = wanted ? std::atoi(wanted) : 3000;
    for (int i = 0; i < count; i++) {
        // Each round starts from a fresh copy, with the two originals taking turns, so damage does
        // not add up over the rounds.
        std::string bytes = originals[i % 2];
        for (size_t changes = 1 + chance() % 4; changes > 0; changes--)
            Damage(bytes, chance);
        readable += FaultOf(bytes) == "none";
    }
    // Most damage is found, but changed texts and numbers are content, too.
    EXPECT_GT(readable, 0);
    EXPECT_LT(readable, count / 2);
}

TEST(BinaryForm, KeepsEveryField) {
    Ptr<GameConfiguration> content = FullContent();
    std::string bytes = WriteBinaryForm(*content);
    auto loaded = ReadBinaryForm<GameConfiguration>(bytes);
    EXPECT_TRUE(Json::Write(loaded) == Json::Write(content));
    // Writing the loaded content again must give the same bytes, which also covers what the JSON
    // comparison might not show.
    EXPECT_TRUE(WriteBinaryForm(*loaded) == bytes);
}

TEST(BinaryForm, LeavesOutTheRulesOfCards) {
    Card card;
    card.Name = "Fox";
    // A rule given to the card is dropped without an error, while the name beside it arrives.
    card.TriggeredEffects = {Make<TriggeredEffect>()};
    auto loaded = ReadBinaryForm<Card>(WriteBinaryForm(card));
    EXPECT_EQ(loaded->Name, "Fox");
    EXPECT_TRUE(loaded->TriggeredEffects.empty());
}

TEST(BinaryForm, KeepsSharedRecordsShared) {
    GameConfiguration content;
    auto card = Make<Card>();
    content.CardCollection = {Make<CardSet>(), Make<CardSet>()};
    for (const Ptr<CardSet>& set : content.CardCollection)
        set->Cards = {card};
    auto loaded = ReadBinaryForm<GameConfiguration>(WriteBinaryForm(content));
    // Compares the pointers, so two equal copies of the card would fail.
    EXPECT_EQ(loaded->CardCollection.at(1)->Cards.at(0), loaded->CardCollection.at(0)->Cards.at(0));
}
