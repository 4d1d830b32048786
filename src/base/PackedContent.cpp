/*
 * Turns a tree of content nodes into compact bytes and back. The bytes hold a mark, a table in
 * which each distinct text stands once, and then the nodes, each before its entries, which name
 * their texts by place in the table. Writer::Add and PackedReader::Read walk the tree in the same
 * way, so a change to the fields or their order in one needs the same change in the other. The
 * reader checks counts, places and depth as it goes and throws on damage.
 */
#include "base/PackedContent.h"

#include <algorithm>
#include <stdexcept>
#include <unordered_map>

namespace {

constexpr std::string_view Magic = "CNODE\x01";

// The first byte of a value: its kind and what follows.
constexpr uint8_t KindMask = 7, Quoted = 8, HasKey = 16, OtherFile = 32;

// What templates use nests deeper than any one file.
constexpr int MostDepth = 4 * ContentNode::MostDepth;

// Smallest size of a value, which limits how many there can be.
constexpr size_t LeastBytes = 2;

// A damaged file may claim to have many more entries than it has.
constexpr size_t MostReserved = 256;

class Writer {
public:
    std::string Finish(const ContentNode& root) {
        // The table is complete only after the whole tree has been walked, yet the reader needs it
        // first. So the nodes are written first, set aside by the swap and put behind the table at
        // the end.
        Add(root, {});
        std::string out(Magic);
        std::swap(out, _out);
        WriteNumber(_texts.size());
        for (std::string_view text : _texts) {
            WriteNumber(text.size());
            _out += text;
        }
        return _out + out;
    }

private:
    void Add(const ContentNode& node, std::string_view surroundingFile) {
        bool hasText = node.Kind == ContentKind::Text;
        bool hasEntries = node.Kind == ContentKind::List || node.Kind == ContentKind::Map;
        bool otherFile = node.File != surroundingFile;
        _out += static_cast<char>(static_cast<uint8_t>(node.Kind) | (node.IsQuoted ? Quoted : 0) |
                                  (node.Key.empty() ? 0 : HasKey) | (otherFile ? OtherFile : 0));
        // As an unsigned 32-bit number a negative line takes five bytes; widened with its sign it
        // would need ten, more than ReadNumber accepts.
        WriteNumber(static_cast<uint32_t>(node.Line));
        if (otherFile)
            WriteText(node.File);
        if (!node.Key.empty())
            WriteText(node.Key);
        if (hasText)
            WriteText(node.Text);
        if (!hasEntries)
            return;
        WriteNumber(node.Entries.size());
        // An entry names its file only where that differs from the file of its parent; Read passes
        // the same value down.
        for (const ContentNode& entry : node.Entries)
            Add(entry, node.File);
    }

    void WriteText(std::string_view text) {
        auto [place, isNew] = _places.try_emplace(text, _texts.size());
        if (isNew)
            _texts.push_back(text);
        WriteNumber(place->second);
    }

    // Seven bits in each byte. The highest one tells that another follows.
    void WriteNumber(uint64_t number) {
        // 300 becomes the bytes 172 and 2: its low seven bits, 44, with 128 added, then 300 >> 7.
        for (; number >= 128; number >>= 7)
            _out += static_cast<char>(number | 128);
        _out += static_cast<char>(number);
    }

    std::string _out;
    // Views into the tree, which must stay unchanged until Finish returns.
    std::vector<std::string_view> _texts;
    std::unordered_map<std::string_view, size_t> _places;
};

class PackedReader {
public:
    explicit PackedReader(std::string_view bytes) : _rest(bytes) {
        size_t count = ReadCount(1);
        _texts.reserve(count);
        for (size_t i = 0; i < count; i++) {
            // No more than the bytes left, so the text is complete and the prefix can be removed.
            size_t size = ReadCount(1);
            _texts.push_back(_rest.substr(0, size));
            _rest.remove_prefix(size);
        }
    }

    ContentNode Read(std::string_view surroundingFile = {}, int depth = 0) {
        if (_rest.empty() || depth > MostDepth)
            Fail();
        auto head = static_cast<uint8_t>(_rest.front());
        _rest.remove_prefix(1);
        // The mask lets through values up to 7, so those beyond the last kind are refused before
        // the cast.
        if ((head & KindMask) > static_cast<uint8_t>(ContentKind::Map))
            Fail();

        ContentNode node;
        node.Kind = static_cast<ContentKind>(head & KindMask);
        node.IsQuoted = head & Quoted;
        node.Line = static_cast<int32_t>(ReadNumber());
        node.File = head & OtherFile ? ContentNode::KeepName(ReadText()) : surroundingFile;
        if (head & HasKey)
            node.Key = ReadText();
        if (node.Kind == ContentKind::Text)
            node.Text = ReadText();
        if (node.Kind != ContentKind::List && node.Kind != ContentKind::Map)
            return node;
        // An entry has at least its first byte and one byte of line number. With 100 bytes left, a
        // count over 50 fails here.
        size_t count = ReadCount(LeastBytes);
        node.Entries.reserve(std::min(count, MostReserved));
        for (size_t i = 0; i < count; i++)
            node.Entries.push_back(Read(node.File, depth + 1));
        return node;
    }

private:
    [[noreturn]] static void Fail() { throw std::runtime_error("is damaged"); }

    uint64_t ReadNumber() {
        uint64_t number = 0;
        // At most nine bytes, or 63 bits, so the shift stays below the width of the number. A
        // ninth byte that announces another one fails.
        for (int shift = 0; shift < 63; shift += 7) {
            if (_rest.empty())
                Fail();
            auto byte = static_cast<uint8_t>(_rest.front());
            _rest.remove_prefix(1);
            number |= static_cast<uint64_t>(byte & 127) << shift;
            if (byte < 128)
                return number;
        }
        Fail();
    }

    // Of things that take at least `size` bytes each, so a damaged count cannot ask for much memory.
    size_t ReadCount(size_t size) {
        uint64_t count = ReadNumber();
        // Divides instead of multiplying, since a huge count times `size` could overflow and pass.
        if (count > _rest.size() / size)
            Fail();
        return count;
    }

    std::string_view ReadText() {
        uint64_t place = ReadNumber();
        if (place >= _texts.size())
            Fail();
        return _texts[place];
    }

    std::string_view _rest;
    std::vector<std::string_view> _texts;
};

}  // namespace

std::string PackedContent::Write(const ContentNode& root) {
    return Writer().Finish(root);
}

bool PackedContent::IsPacked(std::string_view bytes) {
    return bytes.starts_with(Magic);
}

ContentNode PackedContent::Read(std::string_view bytes) {
    if (!IsPacked(bytes))
        throw std::runtime_error("is no packed content");
    return PackedReader(bytes.substr(Magic.size())).Read();
}
