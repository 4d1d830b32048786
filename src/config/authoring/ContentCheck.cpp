/*
 * Checks parsed source files against the described classes and gathers mistakes with their places.
 * CheckFile walks a tree along the field types and on the way notes which records are defined and
 * which are referred to. References are resolved only in TakeFindings, because a record may stand
 * in a file that is checked later; so every file has to be checked before that call. Places are a
 * file index and an offset, and the last file added is the one being checked. Texts are held as
 * views and must stay alive until the findings are taken.
 */
#include "config/authoring/ContentCheck.h"

#include <algorithm>
#include <numeric>

#include "base/Lists.h"
#include "base/StableSort.h"
#include "base/Text.h"
#include "config/cards/Card.h"
#include "config/match/LaneSides.h"

namespace {

struct Rule {
    // Preceded by its class where other classes have such a field too.
    std::string_view Field;
    // Compared with the class name under which Define files a record, so it must be the exact
    // class and not a base of it.
    std::string_view TargetClass;
};

// What ids and names in content refer to. References that are not listed may mean anything that has an id.
constexpr Rule References[] = {
    {"AiOpponent", "AiOpponent"},
    {"Act", "Act"},
    {"AlternateOfCard", "Card"},
    {"ArenaClass", "ArenaClass"},
    {"ArenaClassId", "ArenaClass"},
    {"ArtTypeHash", "DeckArtData"},
    {"AssetHash", "CardFxDefinition"},
    {"BossScenarios", "Scenario"},
    {"Card.Definition", "CardDefinition"},
    {"CardChoice", "Card"},
    {"CardFxDefinition", "CardFxDefinition"},
    {"CardIdReference", "Card"},
    {"CardReferences", "Card"},
    {"Chapter", "Chapter"},
    {"ChapterEvent", "ChapterEvent"},
    {"ChapterEventId", "ChapterEvent"},
    {"ChapterEventsToComplete", "ChapterEvent"},
    {"Cinematic", "CinematicData"},
    {"DeckCardInfo.Id", "Card"},
    {"DeckInfo.CardInfo.Id", "Card"},
    {"DeckInfo.CardInfo.TypeName", "Card"},
    {"DeckOverride.Override", "CustomDeck"},
    {"DialogueId", "MatchDialogueData"},
    {"DoinkerIdHide", "DoinkerData"},
    {"DoinkerIdShow", "DoinkerData"},
    {"DoinkerToHide", "DoinkerData"},
    {"DoinkerToShow", "DoinkerData"},
    {"DoubleCardReferences", "Card"},
    {"EasyDeck", "CustomDeck"},
    {"EmotePackage", "AvatarEmotePackage"},
    {"FailureCard.BaseCard", "Card"},
    {"FallbackAvatar", "AvatarData"},
    {"HardDeck", "CustomDeck"},
    {"MasterScenario", "Scenario"},
    {"MasterTitleAwarded", "TitleData"},
    {"MatchEndDialogues", "MatchDialogueData"},
    {"NewDeckId", "CustomDeck"},
    {"PlayNext", "CardFxDefinition"},
    {"PlayerAvatarDataOverride", "AvatarData"},
    {"RaceId", "AvatarRaceData"},
    {"RepeatableNext", "CardFxDefinition"},
    {"Scenario", "Scenario"},
    {"TitleAwarded", "TitleData"},
    {"TitleRef", "TitleData"},
    {"UpgradesInto", "Card"},
    {"ValidAvatars", "AiOpponent"},
    {"ValidScenarios", "Scenario"},
};

const Rule* FindRule(const ClassInfo& owner, std::string_view field) {
    // A row may give the bare field or the field with its class. For `Id` in `DeckCardInfo` the
    // full name is "DeckCardInfo.Id", which leads to Card, while a bare "Id" has no row and so
    // other ids stay free.
    std::string fullName = owner.Name() + "." + std::string(field);
    return Lists::FindIf(References, [&](const Rule& rule) { return rule.Field == field || rule.Field == fullName; });
}

// Amounts of 1 to which whatever is counted is added.
constexpr std::string_view BeginAtOne[] = {
    "AuraEnchantment.StackCount",
    "CardActions.IncrementQuestProgress.IncrementAmount",
    "PlayerActions.DrawCards.NumCards",
    "PlayerActions.Invade.TimesToInvade",
};

// None unless chance picks among what they select, as it always does for the creature that gets an item.
const SourceNode* FindSelectorsOfChance(const SourceNode& node) {
    const SourceNode* sort = node.Find("SelectorSort");
    const SourceNode* method = sort ? sort->Find("Method") : nullptr;
    // With a random sort only `Selectors` count. Otherwise the answer is
    // `EquipToCreatureSelectors`, which is none for nodes without that field.
    return method && method->Text == "Random" ? node.Find("Selectors") : node.Find("EquipToCreatureSelectors");
}

// What happens to a creature that is just dying is lost.
bool MaySelectTheDying(const SourceNode& selectors) {
    bool isOnBoard = false;
    for (const SourceNode& selector : selectors.Entries) {
        const SourceNode* type = selector.Find("$type");
        // One such selector settles the matter for the whole list, even if an earlier one has
        // already named the board.
        if (type && type->Text == "CardConditionals.IsDying")
            return false;
        const SourceNode* zones = selector.Find("ZoneTypeMask");
        const SourceNode* list = zones ? zones->Find("List") : nullptr;
        // Adds to what earlier selectors gave, so one that names the board is enough.
        isOnBoard |= list && Lists::FindIf(list->Entries, [](const SourceNode& zone) { return zone.Text == "Board"; });
    }
    // Selectors that never name the board cannot meet a dying creature, so they need no condition.
    return isOnBoard;
}

// Records of these classes are found by their name instead of a `ResourceId`.
bool IsNamed(const ClassInfo& info) {
    return info.Name() == "CardDefinition" || info.Name() == "CardFxDefinition";
}

// Counts the fewest letters to insert, remove or replace to turn one text into the other, keeping
// a single row of the usual table. For "cat" and "cart" the row begins as 0 1 2 3 4 and ends as 3
// 2 1 1 1, so the answer is 1.
size_t CountDifferences(std::string_view a, std::string_view b) {
    std::vector<size_t> row(b.size() + 1);
    std::iota(row.begin(), row.end(), size_t{0});
    for (size_t i = 0; i < a.size(); i++) {
        // `diagonal` saves the old value to the upper left, which the row itself has already
        // overwritten. The first column is the cost of removing the first i + 1 letters.
        size_t diagonal = std::exchange(row[0], i + 1);
        for (size_t j = 0; j < b.size(); j++) {
            size_t changed = diagonal + (a[i] != b[j]);
            diagonal = row[j + 1];
            // The cheapest of replacing or keeping the letter, inserting one of b, and removing
            // one of a. `diagonal` already holds the old value of this column, which is the one
            // above, and serves as the upper left for the next.
            row[j + 1] = std::min({changed, row[j] + 1, diagonal + 1});
        }
    }
    return row.back();
}

// Ends the report of an unknown name with the one that was probably meant.
class Suggestion {
public:
    // The limit grows with the name, and a candidate must stay below it: a name of 9 letters
    // begins at 5, so up to 4 differences are accepted. Anything further off gives no suggestion.
    explicit Suggestion(std::string_view name) : _name(Text::ToLower(name)), _fewest(_name.size() / 3 + 2) {}

    void Consider(std::string_view candidate) {
        std::string lower = Text::ToLower(candidate);
        // A candidate that contains the whole name counts as 1 however long it is: "draw" is 5
        // letters short of "drawcards" but is still a likely start of it.
        size_t differences = lower.find(_name) != std::string::npos ? 1 : CountDifferences(_name, lower);
        // Strictly fewer, so among equally close candidates the first one considered stays.
        if (differences < _fewest) {
            _fewest = differences;
            _closest = candidate;
        }
    }

    std::string ToText() const { return _closest.empty() ? "" : "; did you mean " + Json::Quote(_closest) + "?"; }

private:
    // Must be declared before `_fewest`, whose first value is worked out from its length.
    std::string _name;
    size_t _fewest;
    std::string _closest;
};

std::string_view WordFor(Json::Kind kind) {
    // The kind is the index, so the words must stay in the order of Json::Kind.
    constexpr std::string_view Words[] = {"null", "true or false", "a number", "a text", "a list", "an object"};
    return Words[static_cast<size_t>(kind)];
}

}  // namespace

void ContentCheck::CheckFile(const std::string& path, std::string_view text, const SourceNode& root,
                             const FieldType& type) {
    // Added before the walk, because Add, Define and Refer take the last file as the current one.
    _files.push_back({path, text});
    Check(root, type, {});
}

void ContentCheck::Report(const std::string& path, std::string_view finding) {
    // The entry has no text, which tells TakeFindings to leave out line and column.
    _files.push_back({path, {}});
    _findings.push_back({{_files.size() - 1, 0}, std::string(finding)});
}

std::vector<std::string> ContentCheck::TakeFindings() {
    // Comes before the sorting, since unresolved references add findings of their own.
    for (const Reference& reference : _references)
        CheckReference(reference);
    _references.clear();
    // Findings about references were added last but belong between the others, so all are put in
    // the order of files and offsets. Being stable, the sort keeps findings at the same place in
    // the order they were made.
    StableSort(_findings, [](const Finding& a, const Finding& b) {
        return std::pair(a.Where.File, a.Where.Offset) < std::pair(b.Where.File, b.Where.Offset);
    });
    std::vector<std::string> texts;
    for (const Finding& finding : std::exchange(_findings, {})) {
        const File& file = _files[finding.Where.File];
        // The error is built only for its message, which works out line and column from the
        // offset.
        texts.push_back(
            file.Path + ": " +
            (file.Text.empty() ? finding.Text : Json::FaultAt(file.Text, finding.Where.Offset, finding.Text).what()));
    }
    return texts;
}

// What is wrong with plain values themselves, reading them will tell.
void ContentCheck::Check(const SourceNode& node, const FieldType& type, std::string_view targetClass) {
    // Null is accepted here for every type. Lists forbid it for their entries themselves, below,
    // before they call this.
    if (node.Kind == Json::Kind::Null)
        return;
    switch (type.Kind) {
        case FieldKind::Record:
        case FieldKind::Pointer:
            if (Expect(node, Json::Kind::Object))
                CheckObject(node, type.Class(), targetClass);
            return;
        case FieldKind::Optional:
            return Check(node, *type.Element, targetClass);
        case FieldKind::List:
            if (!Expect(node, Json::Kind::List))
                return;
            for (const SourceNode& entry : node.Entries) {
                if (entry.Kind == Json::Kind::Null)
                    Add(entry, "an entry of a list must not be null");
                // Entries inherit the target, so a list of references is resolved like a single
                // one.
                Check(entry, *type.Element, targetClass);
            }
            return;
        case FieldKind::Map:
            return CheckMap(node, type);
        case FieldKind::Bool:
            Expect(node, Json::Kind::Bool);
            return;
        case FieldKind::Integer:
        case FieldKind::Float:
            Expect(node, Json::Kind::Number);
            return;
        case FieldKind::Text:
            Expect(node, Json::Kind::Text);
            return;
        case FieldKind::Enumeration:
            // Only names are looked up; any other kind of value is left to the reading.
            if (node.Kind == Json::Kind::Text)
                CheckEnumeration(node, type.Enumeration());
            return;
        default:
            return;
    }
}

void ContentCheck::CheckEnumeration(const SourceNode& node, const EnumInfo& info) {
    if (info.Find(node.Text, true))
        return;
    Suggestion suggestion(node.Text);
    for (const EnumInfo::Member& member : info.Members())
        suggestion.Consider(member.Name);
    Add(node, std::string(info.Name()) + " has no member " + Json::Quote(node.Text) + suggestion.ToText());
}

void ContentCheck::CheckMap(const SourceNode& node, const FieldType& type) {
    if (!Expect(node, Json::Kind::Object))
        return;
    for (const SourceNode::Member& member : node.Members) {
        // A key has no node of its own, so one is made from its place and name. The finding then
        // points at the key and not at its value.
        if (type.Key->Kind == FieldKind::Enumeration)
            CheckEnumeration({.Begin = member.Begin, .Text = member.Name}, type.Key->Enumeration());
        Check(member.Value, *type.Element, {});
    }
}

void ContentCheck::CheckObject(const SourceNode& node, const ClassInfo& declared, std::string_view targetClass) {
    // The fields depend on the class, so without one nothing below this node is checked, and
    // records defined there are not noted either.
    const ClassInfo* info = FindClass(node, declared);
    if (!info)
        return;
    Define(node, *info);
    if (info == &Card::StaticClass() && !node.Find("Definition"))
        Add(node, "Card needs a Definition");
    if (const SourceNode* selectors = FindSelectorsOfChance(node); selectors && MaySelectTheDying(*selectors))
        Add(*selectors, "chance must pass over the dying; add CardConditionals.IsDying with \"Dying\": \"IsNot\"");
    std::vector<std::string_view> seen;
    for (const SourceNode::Member& member : node.Members) {
        // The repeated field is reported at its second place and still checked, so mistakes inside
        // it show up in the same run.
        if (Lists::Contains(seen, member.Name))
            Add({.Begin = member.Begin}, "the field " + Json::Quote(member.Name) + " stands here twice");
        seen.push_back(member.Name);
        // FindClass has dealt with `$type`, which is no field of the class.
        if (member.Name != "$type")
            CheckMember(member, *info, targetClass);
    }
}

const ClassInfo* ContentCheck::FindClass(const SourceNode& node, const ClassInfo& declared) {
    const SourceNode* type = node.Find("$type");
    if (!type) {
        // A record class that cannot be created is only a base, so the text has to say which class
        // is meant. Where the declared class can be created, or is no record, it serves as the
        // default.
        if (declared.Is(Record::StaticClass()) && !declared.CanCreate()) {
            Add(node, "this must begin with \"$type\" and name a class of " + declared.Name());
            return nullptr;
        }
        return &declared;
    }
    const ClassInfo* info = ClassInfo::Find(type->Text);
    // The name must be known, fit the declared class and belong to a class that can be created.
    if (info && info->Is(declared) && info->CanCreate())
        return info;
    Suggestion suggestion(type->Text);
    for (const ClassInfo* candidate : ClassInfo::All()) {
        // The same conditions as above, so a suggested class would be accepted in this place.
        if (candidate->Is(declared) && candidate->CanCreate())
            suggestion.Consider(candidate->Name());
    }
    Add(*type, declared.Name() + " has no class " + Json::Quote(type->Text) + suggestion.ToText());
    return nullptr;
}

void ContentCheck::CheckMember(const SourceNode::Member& member, const ClassInfo& owner, std::string_view targetClass) {
    const Field* field = owner.FindField(member.Name);
    // Fields that JSON does not carry count as unknown. There is no type to check the value by, so
    // the member ends here.
    if (!field || (field->Flags & NotJson)) {
        Suggestion suggestion(member.Name);
        for (const Field& candidate : owner.Fields())
            suggestion.Consider(candidate.Name);
        return Add({.Begin = member.Begin},
                   owner.Name() + " has no field " + Json::Quote(member.Name) + suggestion.ToText());
    }
    // It is enough that `ConstantValue` is there, whatever it says. An `IncrementAmount` of
    // `CardActions.IncrementQuestProgress` with only a `ValueMethod` is reported; adding a
    // `ConstantValue` of 0 settles it.
    if (member.Value.Find("ValueMethod") && !member.Value.Find("ConstantValue") &&
        Lists::Contains(BeginAtOne, owner.Name() + "." + member.Name))
        Add(member.Value, member.Name + " begins at 1 and counts on; say which \"ConstantValue\" it begins at");
    if ((member.Name == "LaneOverrides" || member.Name == "LaneList") &&
        member.Value.Entries.size() > LaneSides::MostLanes)
        Add(member.Value, "the board has room for two lanes");
    // What a reference means depends on the field that holds it.
    bool isReference =
        &owner == &UniqueResourceReference::StaticClass() ||
        (&owner == &UniqueResourceId::StaticClass() && !targetClass.empty() && member.Name == "UniqueName");
    // Plain numbers and texts get their target from their own row. For objects the row's target is
    // handed down one level: where `MasterScenario` is a UniqueResourceReference, its object is
    // checked with the target Scenario, and there `resourceId` is referred to that class. A
    // UniqueResourceId that comes without a target is not taken for a reference, since it may be
    // the record's own name.
    const Rule* rule = isReference ? nullptr : FindRule(owner, member.Name);
    FieldKind kind = field->Type->Kind;
    if (isReference)
        Refer(member.Value, targetClass);
    else if (rule && (kind == FieldKind::Integer || kind == FieldKind::Text))
        Refer(member.Value, rule->TargetClass);
    else
        Check(member.Value, *field->Type, rule ? rule->TargetClass : std::string_view());
}

void ContentCheck::Define(const SourceNode& node, const ClassInfo& owner) {
    const SourceNode* name = nullptr;
    if (IsNamed(owner)) {
        name = node.Find("Name");
    } else if (const Field* field = owner.FindField("ResourceId");
               field && field->Type == &FieldTypeOf<UniqueResourceId>::Value) {
        const SourceNode* id = node.Find("ResourceId");
        name = id ? id->Find("UniqueName") : nullptr;
    } else {
        return;
    }
    // Without a name there is no id to file the record under, so it is reported and not noted.
    if (!name || name->Text.empty())
        return Add(node, owner.Name() + " needs a " + (IsNamed(owner) ? "Name" : "ResourceId with a UniqueName"));

    Place place{_files.size() - 1, name->Begin};
    // Filed by the hash of the name, as references are. That finds a name used twice as well as
    // two names with the same hash. The first holder keeps the id, and the message names it and
    // its place. Each class has its own table, so records of different classes may share a name.
    auto [present, isNew] = _definitions[owner.Name()].try_emplace(UniqueResourceId::FromName(name->Text).Id,
                                                                   Definition{name->Text, place});
    if (!isNew)
        Add(*name, "the id of " + owner.Name() + " " + Json::Quote(name->Text) + " is taken by " +
                       Json::Quote(present->second.Name) + " in " + Describe(present->second.Where));
}

void ContentCheck::Refer(const SourceNode& node, std::string_view targetClass) {
    Reference reference{{_files.size() - 1, node.Begin}, targetClass, 0, node.Text};
    // A name is hashed just as Define does it, so references by name and by number meet in the
    // same table.
    if (node.Kind == Json::Kind::Text)
        reference.Id = UniqueResourceId::FromName(node.Text).Id;
    else if (!Expect(node, Json::Kind::Number))
        return;
    else
        reference.Id = Text::ToInt(_files.back().Text.substr(node.Begin, node.End - node.Begin)).value_or(0);
    // Both values mean that nothing is referred to. An empty name comes to the invalid id as well,
    // so it needs no target.
    if (reference.Id != UniqueResourceId::InvalidResourceId_ && reference.Id != CardFxRelationData::InvalidAssetHash_)
        _references.push_back(std::move(reference));
}

void ContentCheck::CheckReference(const Reference& reference) {
    Suggestion suggestion(reference.Name);
    for (auto& [className, definitions] : _definitions) {
        // Without a target class every table is searched, and a match in any of them is enough.
        if (!reference.TargetClass.empty() && className != reference.TargetClass)
            continue;
        if (definitions.contains(reference.Id))
            return;
        // Reached only when this class lacks the id, so the suggestion comes from the classes that
        // were allowed.
        for (auto& [id, definition] : definitions)
            suggestion.Consider(definition.Name);
    }
    std::string text =
        "there is " + (reference.TargetClass.empty() ? "nothing" : "no " + std::string(reference.TargetClass));
    // A reference without a name is told by its id and gets no suggestion, as there is no spelling
    // to compare.
    text += reference.Name.empty() ? " with the id " + std::to_string(reference.Id)
                                   : " named " + Json::Quote(reference.Name) + suggestion.ToText();
    // Not through Add, which would place the finding in the last file instead of the one that
    // holds the reference.
    _findings.push_back({reference.Where, std::move(text)});
}

bool ContentCheck::Expect(const SourceNode& node, Json::Kind kind) {
    // Null passes for every kind, so a true answer does not promise a node of the kind asked for.
    if (node.Kind == kind || node.Kind == Json::Kind::Null)
        return true;
    Add(node, "expected " + std::string(WordFor(kind)));
    return false;
}

void ContentCheck::Add(const SourceNode& node, std::string text) {
    // Uses nothing of the node but where it begins, which is why callers may pass one that has
    // only `Begin`.
    _findings.push_back({{_files.size() - 1, node.Begin}, std::move(text)});
}

std::string ContentCheck::Describe(Place place) const {
    const File& file = _files[place.File];
    auto line = std::ranges::count(file.Text.substr(0, place.Offset), '\n') + 1;
    return file.Path + ", line " + std::to_string(line);
}
