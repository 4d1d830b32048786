/*
 * Tests the tables that describe classes at run time. ClassInfo finds a class by its full name,
 * lists its fields with those of its bases, creates records and calls operations on an object
 * given by address. Mistakes in a table end the program when it is registered.
 */
#include "base/Fields.h"

#include <gtest/gtest.h>

#include "tests/base/ExampleRecords.h"

using namespace Examples;

namespace {

std::string FieldNames(const ClassInfo& info) {
    std::string names;
    for (const Field& field : info.Fields())
        names.append(field.Name) += ' ';
    return names;
}

}  // namespace

TEST(Fields, NamesCarryNamespacesAndOuterClasses) {
    EXPECT_EQ(Effects::Damage::StaticClass().Name(), "Examples.Effects.Damage");
    EXPECT_EQ(Card::Price::StaticClass().Name(), "Examples.Card.Price");
    EXPECT_EQ(ClassInfo::Find("Examples.Effects.Damage"), &Effects::Damage::StaticClass());
    // Stored names may begin so.
    EXPECT_EQ(ClassInfo::Find("QUVRA.Examples.Effects.Damage"), &Effects::Damage::StaticClass());
    // The name of the class alone is not enough; the namespaces belong to it.
    EXPECT_EQ(ClassInfo::Find("Damage"), nullptr);
}

// Target belongs to the base Effect and so stands before Amount. Is follows the bases upwards
// only: a Damage is an Effect, but not the other way round.
TEST(Fields, BasesComeFirst) {
    const ClassInfo& damage = Effects::Damage::StaticClass();
    EXPECT_EQ(FieldNames(damage), "Target Amount ");
    EXPECT_TRUE(damage.Is(Effect::StaticClass()));
    EXPECT_FALSE(Effect::StaticClass().Is(damage));

    Effects::Damage object;
    *static_cast<int32_t*>(damage.FindField("Amount")->In(&object)) = 7;
    EXPECT_EQ(object.Strength(), 7);
    EXPECT_EQ(damage.FindField("amount"), nullptr);
}

TEST(Fields, EveryFieldIsFoundByItsStoredName) {
    const ClassInfo& card = Card::StaticClass();
    for (const Field& field : card.Fields())
        EXPECT_EQ(card.FindField(field.Name), &field) << field.Name;
    EXPECT_TRUE(card.FindField("lastFrame"));
    // The field is stored under another name than its member, and only the stored one counts.
    EXPECT_EQ(card.FindField("LastFrame"), nullptr);
}

// Effect is abstract and Slot is no Record, so neither gives an object; the result is empty
// instead of an error.
TEST(Fields, OnlyWholeClassesAreCreated) {
    EXPECT_FALSE(Effect::StaticClass().CanCreate());
    EXPECT_FALSE(Effect::StaticClass().CreateRecord());
    EXPECT_FALSE(Slot::StaticClass().CreateRecord());

    Ptr<Record> record = ClassInfo::Find("Examples.Effects.Damage")->CreateRecord();
    EXPECT_EQ(&record->GetClass(), &Effects::Damage::StaticClass());
    EXPECT_EQ(record.As<Effects::Damage>()->Amount, 2);
}

// One argument type serves all operations: a text, or a number that also carries enum members.
// Paying 30 from the default price of 100 leaves 70.
TEST(Fields, OperationsTakeTextNumberAndMember) {
    const ClassInfo& info = Card::StaticClass();
    Card card;
    info.FindOperation("Rename")->Call(&card, {.Text = "Wolf"});
    info.FindOperation("Pay")->Call(&card, {.Number = 30});
    info.FindOperation("Promote")->Call(&card, {.Number = static_cast<int64_t>(Rarity::Epic)});
    EXPECT_EQ(card.Name, "Wolf");
    EXPECT_EQ(card.Cost.Gold, 70);
    EXPECT_EQ(card.Rarity, Rarity::Epic);

    EXPECT_EQ(info.FindOperation("Reset")->Argument, nullptr);
    info.FindOperation("Reset")->Call(&card, {});
    EXPECT_EQ(card.Cost.Gold, 0);
    EXPECT_EQ(info.FindOperation("Close"), nullptr);
}

TEST(Fields, MistakesInTablesStopTheProgram) {
    // The class name is taken from the part between the equals sign and the bracket. The two
    // fields have different offsets, so only their equal names are at fault.
    ClassInfo::Setup twice{.FunctionName = "T = Twice]", .Size = 8, .Describe = [](FieldList& fields) {
                               fields.Add("A", 0, FieldTypeOf<int>::Value);
                               fields.Add("A", 4, FieldTypeOf<int>::Value);
                           }};
    // The death test runs in a child process, so the half-made class does not stay registered
    // here.
    EXPECT_DEATH(ClassInfo::Register(twice), "Twice has two fields named A");
    ClassInfo::Setup known{.FunctionName = "T = Examples::Card]", .Size = 8, .Describe = [](FieldList&) {}};
    EXPECT_DEATH(ClassInfo::Register(known), "Examples.Card exists twice");
}
