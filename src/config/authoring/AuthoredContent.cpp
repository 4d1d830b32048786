/*
 * Checks a folder of source files, reads them into a configuration and works out which files need
 * new text. The constructor runs three stages, and a later one starts only while there are no
 * findings. Each file is read into two equal values; derived fields are refreshed in one of them,
 * and FindChanges turns the differences into edits of the text. It returns the new texts and
 * leaves writing them to the caller.
 */
#include "config/authoring/AuthoredContent.h"

#include <algorithm>

#include "base/Files.h"
#include "base/Values.h"
#include "config/authoring/ContentCheck.h"
#include "config/authoring/ContentPreparation.h"
#include "config/authoring/StoryCheck.h"
#include "config/loading/SourceSections.h"

namespace {

struct KeptField {
    // A function instead of the class itself, so that the table can be constexpr and the class is
    // asked for only when needed.
    const ClassInfo& (*Owner)();
    std::string_view Name;
};

// What authors leave to the tool.
constexpr KeptField KeptFields[] = {
    {&UniqueResourceId::StaticClass, "Id"},          {&InfoBase::StaticClass, "TypeNameHash"},
    {&CardEffectAction::StaticClass, "HashId"},      {&PlayerEffectAction::StaticClass, "HashId"},
    {&CardFxRelationData::StaticClass, "AssetHash"}, {&Act::StaticClass, "Production"},
    {&Chapter::StaticClass, "Production"},           {&Chapter::StaticClass, "ChapterEventsToComplete"},
    {&ChapterEvent::StaticClass, "Production"},      {&Card::StaticClass, "ExportCode"},
};

bool IsKept(const ClassInfo& info, std::string_view field) {
    // A row also covers classes derived from its owner, so the one for InfoBase holds for each
    // class built on it.
    return std::ranges::any_of(KeptFields,
                               [&](const KeptField& kept) { return kept.Name == field && info.Is(kept.Owner()); });
}

// Walks through a text and both states of what was read from it.
class Comparison {
public:
    explicit Comparison(std::string_view text) : Changes(text) {}

    SourceChanges Changes;

    // Node, before and after go down in step. Plain values end the walk without being compared, so
    // only kept fields are ever edited.
    void Compare(const SourceNode& node, const FieldType& type, const void* before, const void* after) {
        // A null has no members to edit, and the pointer case below needs an object that it can
        // ask for its class.
        if (node.Kind == Json::Kind::Null)
            return;
        switch (type.Kind) {
            case FieldKind::Record:
                return CompareObjects(node, type.Class(), before, after);
            case FieldKind::Pointer:
                // The class comes from the object, not from the declared type, since a derived
                // class may have further fields.
                return CompareObjects(node, type.Pointer->Get(after)->GetClass(), type.Pointer->Get(before),
                                      type.Pointer->Get(after));
            case FieldKind::List:
                for (size_t i = 0; i < node.Entries.size(); i++)
                    Compare(node.Entries[i], *type.Element, EntryOf(type, before, i), EntryOf(type, after, i));
                return;
            case FieldKind::Map:
                return CompareMaps(node, type, before, after);
            default:
                return;
        }
    }

private:
    static const void* EntryOf(const FieldType& type, const void* list, size_t index) {
        // Steps over whole entries: with an element size of 16, entry 2 begins 32 bytes after the
        // first.
        return static_cast<const char*>(type.List->Data(const_cast<void*>(list))) + index * type.Element->Size;
    }

    void CompareObjects(const SourceNode& node, const ClassInfo& info, const void* before, const void* after) {
        for (const Field& field : info.Fields()) {
            const SourceNode* value = node.Find(field.Name);
            // This comes before the question whether the text has the field, so a kept field that
            // authors left out is set too. Other fields missing from the text are passed over with
            // everything below them.
            if (IsKept(info, field.Name)) {
                if (!Values::Equal(*field.Type, field.In(before), field.In(after)))
                    Changes.Set(node, field.Name, Json::WriteValue(*field.Type, field.In(after)));
            } else if (value) {
                Compare(*value, *field.Type, field.In(before), field.In(after));
            }
        }
    }

    // Maps keep the order of the text.
    void CompareMaps(const SourceNode& node, const FieldType& type, const void* before, const void* after) {
        // Pairs the first member of the text with the first entry of the map, and so on. A step
        // that added, dropped or reordered keys between reading and comparing would break the
        // pairing.
        size_t index = 0;
        type.Map->ForEach(after, [&](const void* key, const void* value) {
            Compare(node.Members[index++].Value, *type.Element, type.Map->Find(before, key), value);
        });
    }
};

}  // namespace

AuthoredContent::AuthoredContent(std::string folder) : _folder(std::move(folder)) {
    CheckFiles();
    if (Findings.empty())
        ReadFiles();
    if (Findings.empty())
        PutTogether();
}

void AuthoredContent::CheckFiles() {
    // Begins with every JSON file of the folder; what no section claims is reported below.
    std::vector<std::string> strangers = Files::List(_folder, "*.json");
    for (const SourceForm::Section& section : SourceForm::Sections()) {
        for (std::string& path : section.FindFiles(_folder)) {
            std::erase(strangers, path);
            if (auto text = Files::Read(path))
                _files.push_back({std::move(path), std::move(*text), &section});
            else if (section.Path != SourceForm::VisualEffectsFile)
                MissingFiles.emplace_back(section.Path);
        }
    }

    // The check refers to the texts, so no file may be added from here on.
    ContentCheck check;
    for (File& file : _files) {
        try {
            file.Root = SourceNode::Parse(file.Text);
            check.CheckFile(file.Path, file.Text, file.Root, *file.Section->Type);
        } catch (const Json::Error& error) {
            // The error ends the check of this file only, so one run reports mistakes in the
            // others as well.
            check.Report(file.Path, error.what());
        }
    }
    for (const std::string& path : strangers)
        check.Report(path, "no section of the configuration has this name");
    Findings = check.TakeFindings();
}

void AuthoredContent::ReadFiles() {
    for (File& file : _files) {
        file.Before = file.Section->NewValue();
        file.After = file.Section->NewValue();
        try {
            // Both values come from the same text and so begin equal. An error leaves the inner
            // loop, so a file is reported once and not for each value.
            for (const auto& value : {file.Before, file.After})
                Json::ReadValue(*file.Section->Type, value.get(), file.Text, SourceForm::Options());
        } catch (const Json::Error& error) {
            Findings.push_back(file.Path + ": " + error.what());
        }
    }
}

void AuthoredContent::PutTogether() {
    for (const File& file : _files) {
        // Only After gets new ids; Before keeps what the text says, or there would be no
        // difference to find.
        ContentPreparation::RefreshEveryId(*file.Section->Type, file.After.get());
        file.Section->Put(*Content, file.After.get());
    }
    // These steps take the whole configuration, so they wait until every file has been put into
    // it. FindChanges sees their work only in records that Content shares with After.
    ContentPreparation::GiveExportCodes(*Content);
    ContentPreparation::UpdateCampaignProductionChildren(*Content);
    ContentPreparation::PopulateCampaignChapterEventsToComplete(*Content);
    Content->CardFxDefinitionLookups = ContentPreparation::FindVisualEffects(*Content);
    // Comes after the ids are refreshed, since the index goes by id.
    Content->IndexCards();
    // Found only after Content is put together, yet these count like any other finding and hold
    // back FindChanges.
    for (const std::string& finding : StoryCheck::FindDeadEnds(Content->Campaigns))
        Findings.push_back(Files::Join(_folder, "campaigns.json") + ": " + finding);
}

std::vector<AuthoredContent::Change> AuthoredContent::FindChanges() const {
    std::vector<Change> changes;
    // An empty answer therefore means up to date only when there are no findings.
    if (!Findings.empty())
        return changes;
    for (const File& file : _files) {
        Comparison comparison(file.Text);
        comparison.Compare(file.Root, *file.Section->Type, file.Before.get(), file.After.get());
        if (!comparison.Changes.IsEmpty())
            changes.push_back({file.Path, comparison.Changes.Apply()});
    }
    // This file is made as a whole and not edited in place, so it is compared as a whole. A
    // missing file reads as none, which differs from any text, and so it is created.
    auto effects = CardFxLookupData::ConvertFxHashLookups(Content->CardFxDefinitionLookups);
    Change table{Files::Join(_folder, SourceForm::VisualEffectsFile), Json::Write(effects, {.Indented = true}) + "\n"};
    if (Files::Read(table.Path) != table.Text)
        changes.push_back(std::move(table));
    return changes;
}
