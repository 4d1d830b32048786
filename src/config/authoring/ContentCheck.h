#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "base/Fields.h"
#include "config/authoring/SourceText.h"

// Finds the mistakes in content files that loading would pass over: misspelt fields, references to nothing, names given
// twice.
class ContentCheck {
public:
    // `path` is how the findings name the file. The text must live as long as the check.
    void CheckFile(const std::string& path, std::string_view text, const SourceNode& root, const FieldType& type);

    // Adds a mistake that somebody else has found in the file.
    void Report(const std::string& path, std::string_view finding);

    // After the last file: "PATH: Line 3, column 5: ...", in the order of the files.
    std::vector<std::string> TakeFindings();

private:
    struct File {
        std::string Path;
        std::string_view Text;
    };
    struct Place {
        size_t File;
        size_t Offset;
    };
    struct Finding {
        Place Where;
        std::string Text;
    };
    struct Definition {
        std::string Name;
        Place Where;
    };
    struct Reference {
        Place Where;
        // Empty when it may refer to any class.
        std::string_view TargetClass;
        int32_t Id;
        std::string Name;
    };

    // `targetClass`: what references inside the value refer to.
    void Check(const SourceNode& node, const FieldType& type, std::string_view targetClass);
    void CheckEnumeration(const SourceNode& node, const EnumInfo& info);
    void CheckMap(const SourceNode& node, const FieldType& type);
    void CheckObject(const SourceNode& node, const ClassInfo& declared, std::string_view targetClass);
    const ClassInfo* FindClass(const SourceNode& node, const ClassInfo& declared);
    void CheckMember(const SourceNode::Member& member, const ClassInfo& owner, std::string_view targetClass);
    void Define(const SourceNode& node, const ClassInfo& owner);
    void Refer(const SourceNode& node, std::string_view targetClass);
    void CheckReference(const Reference& reference);
    bool Expect(const SourceNode& node, Json::Kind kind);
    void Add(const SourceNode& node, std::string text);
    std::string Describe(Place place) const;

    std::vector<File> _files;
    std::vector<Finding> _findings;
    // What content defines, by class and then by id.
    std::map<std::string, std::map<int32_t, Definition>, std::less<>> _definitions;
    std::vector<Reference> _references;
};
