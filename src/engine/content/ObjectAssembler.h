#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/ContentNode.h"

class ContentSource;

// Puts authored objects together: each with all that the templates it uses bring along. Runs on workers.
//
// The result is a map of root objects. Components and children of an object are maps, too, in which a name may stand
// more than once; `use` and parameters are gone.
class ObjectAssembler {
public:
    static constexpr const char* TemplateFolder = "templates";
    static constexpr const char* SceneFolder = "scenes";
    static constexpr const char* Extension = ".yaml";

    ObjectAssembler(const ContentSource& source, std::vector<std::string>& errors);

    // Of the bytes of an authored or packed file. Empty when they cannot be read at all, which is an error, too.
    ContentNode Assemble(std::string_view bytes, std::string_view fileName);

    // Templates are read anew when they are used next.
    static void ForgetParts();

private:
    using Part = std::shared_ptr<const ContentNode>;

    // The one root object of a template.
    Part FindPart(const ContentNode& name, const std::string& path);
    Part ReadPart(const std::string& name);
    ContentNode AssembleRoots(std::string_view bytes, std::string_view fileName);
    ContentNode AssembleObject(const ContentNode& authored, const std::string& path);

    // Each lays what was authored over what the object already has.
    void Apply(ContentNode& object, const ContentNode& authored, const std::string& path);
    void ApplyComponents(ContentNode& object, const ContentNode& authored, const std::string& path);
    void ApplyChildren(ContentNode& object, const ContentNode& authored, const std::string& path);
    void ApplyParameters(ContentNode& object, const ContentNode& authored, const std::string& path);
    void ApplyKey(ContentNode& object, const ContentNode& value, const std::string& path, int depth = 0);
    void SetTarget(ContentNode& object, const ContentNode& target, ContentNode value, const std::string& path,
                   int depth);

    std::vector<ContentNode> NamedEntries(const ContentNode& authored, const std::string& path);
    void Fail(const ContentNode& node, const std::string& path, std::string_view what);

    const ContentSource& _source;
    std::vector<std::string>& _errors;
    // The templates being read, each because the one before it uses it.
    std::vector<std::string> _open;
};
