#include <gtest/gtest.h>

#include "base/Json.h"
#include "base/Values.h"

namespace {

// Reads the members of every enumeration that the type holds: a mistake in one ends the program.
void VisitEnumerations(const FieldType& type) {
    if (type.Enumeration)
        EXPECT_FALSE(type.Enumeration().Members().empty());
    for (const FieldType* inner : {type.Element, type.Key}) {
        if (inner)
            VisitEnumerations(*inner);
    }
}

}  // namespace

// Finds mistakes in the tables of all classes that the client has.
TEST(EveryClass, IsCopiedWrittenAndReadByItsTable) {
    for (const ClassInfo* info : ClassInfo::All()) {
        SCOPED_TRACE(info->Name());
        for (const Field& field : info->Fields()) {
            EXPECT_LE(field.Offset + field.Type->Size, info->Size()) << field.Name;
            VisitEnumerations(*field.Type);
        }
        Ptr<Record> record = info->CreateRecord();
        if (!record)
            continue;
        std::string text = Json::Write(record);
        Ptr<Record> copy = Values::CopyRecord(record.Get());
        EXPECT_EQ(Json::Write(copy), text);
        EXPECT_EQ(Json::Write(Json::Read<Ptr<Record>>(text)), text);
        Values::ClearFields(*info, copy.Get());
        Json::ReadInto(copy, text);
        EXPECT_EQ(Json::Write(copy), text);
    }
}
