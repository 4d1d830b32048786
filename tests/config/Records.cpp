/*
 * Walks from the configuration through the classes its fields refer to, and checks two things for
 * them: that the described fields leave no unexplained gap in memory, and that a fresh record
 * survives being written and read. The layout check recomputes where a compiler would put each
 * field from the sizes and alignments of those before it.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "base/Json.h"
#include "config/GameConfiguration.h"

namespace {

// Declared ahead because the two overloads call each other for nested records.
uint32_t AlignmentOf(const FieldType& type);

uint32_t AlignmentOf(const ClassInfo& info) {
    uint32_t alignment = info.Is(Record::StaticClass()) ? 8 : 1;
    for (const Field& field : info.Fields())
        alignment = std::max(alignment, AlignmentOf(*field.Type));
    return alignment;
}

uint32_t AlignmentOf(const FieldType& type) {
    switch (type.Kind) {
        case FieldKind::Bool:
        case FieldKind::Integer:
        case FieldKind::Float:
        case FieldKind::Enumeration:
            return type.Size;
        case FieldKind::Record:
            return AlignmentOf(type.Class());
        default:
            return 8;
    }
}

uint32_t RoundUp(uint32_t offset, uint32_t alignment) {
    // Integer division drops the remainder: offset 12 with alignment 8 gives 19 / 8 * 8 = 16.
    return (offset + alignment - 1) / alignment * alignment;
}

std::vector<const ClassInfo*> ContentClasses() {
    std::vector<const ClassInfo*> classes;
    // A lambda cannot name itself, so it receives itself as an argument.
    auto add = [&](auto& self, const FieldType* type) -> void {
        if (!type)
            return;
        self(self, type->Element);
        // Stopping at a class already listed also ends the walk where classes refer to each other
        // in a circle.
        if (!type->Class || std::ranges::find(classes, &type->Class()) != classes.end())
            return;
        classes.push_back(&type->Class());
        for (const Field& field : type->Class().Fields())
            self(self, field.Type);
    };
    add(add, &FieldTypeOf<GameConfiguration>::Value);
    return classes;
}

}  // namespace

// A member that its class does not describe would be lost from every stored form.
TEST(Records, DescribeAllTheirMembers) {
    std::vector<const ClassInfo*> classes = ContentClasses();
    // Guards against a walk that finds next to nothing and lets the loop pass.
    EXPECT_GT(classes.size(), 100);
    for (const ClassInfo* info : classes) {
        SCOPED_TRACE(info->Name());
        bool isRecord = info->Is(Record::StaticClass());
        // Past the table pointer and the count of uses.
        uint32_t end = isRecord ? 12 : 0;
        for (const Field& field : info->Fields()) {
            EXPECT_EQ(field.Offset, RoundUp(end, AlignmentOf(*field.Type))) << "before " << field.Name;
            end = field.Offset + field.Type->Size;
        }
        // The configuration also keeps its load state and index.
        if (info != &GameConfiguration::StaticClass())
            EXPECT_EQ(info->Size(), RoundUp(end, AlignmentOf(*info))) << "at the end";
    }
}

TEST(Records, SurviveTheirJsonForm) {
    for (const ClassInfo* info : ContentClasses()) {
        Ptr<Record> record = info->CreateRecord();
        // Some classes give no record to write, so they are skipped.
        if (!record)
            continue;
        std::string text = Json::Write(record);
        EXPECT_EQ(Json::Write(Json::Read<Ptr<Record>>(text)), text) << info->Name();
    }
}
