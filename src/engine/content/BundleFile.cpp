/*
 * Reads and writes bundles. Opening one checks the head and the list and works out where each file
 * lies; the bytes of a file are read and checked only when somebody asks for them. BundleWriter
 * gathers files in memory, turns authored YAML into packed content, and Finish lays everything
 * out. ReadList and Finish mirror each other, so a change to the layout has to be made in both,
 * with a new Version.
 */
#include "engine/content/BundleFile.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cstring>
#include <stdexcept>

#include <zlib.h>

#include "base/Files.h"
#include "base/Json.h"
#include "base/PackedContent.h"
#include "base/Text.h"
#include "engine/content/ObjectAssembler.h"

namespace {

// Numbers are stored as they lie in memory, lowest byte first.
static_assert(std::endian::native == std::endian::little);

// Copied to and from the file as raw memory: four fields of 4 bytes, 16 in all, without gaps. The
// defaults are what Finish writes and what ReadList compares with.
struct Head {
    char Magic[4] = {'C', 'B', 'N', 'D'};
    uint32_t Version = BundleFile::Version;
    uint32_t ListSize = 0;
    uint32_t ListChecksum = 0;
};

// crc32_z takes the length as size_t, so files beyond 4 GB are not cut short.
uint32_t ChecksumOf(std::string_view bytes) {
    return static_cast<uint32_t>(crc32_z(0, reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()));
}

// The type of the argument decides how many bytes are written, and Take must name the same type.
// The uint32_t 5 becomes 05 00 00 00.
template <class T>
void Append(std::string& out, T number) {
    out.append(reinterpret_cast<const char*>(&number), sizeof(number));
}

// The length comes first, so "records" takes 4 + 7 = 11 bytes.
void AppendText(std::string& out, std::string_view text) {
    Append(out, static_cast<uint32_t>(text.size()));
    out += text;
}

template <class T>
T Take(std::string_view& rest) {
    if (rest.size() < sizeof(T))
        throw std::runtime_error("its list of files is damaged");
    T number;
    // The number may lie at any address within the list, so it is copied and not read through a
    // cast pointer.
    std::memcpy(&number, rest.data(), sizeof(T));
    rest.remove_prefix(sizeof(T));
    return number;
}

std::string TakeText(std::string_view& rest) {
    size_t size = Take<uint32_t>(rest);
    // substr would quietly give a shorter text, so a length beyond the end has to be caught here.
    if (size > rest.size())
        throw std::runtime_error("its list of files is damaged");
    std::string text(rest.substr(0, size));
    rest.remove_prefix(size);
    return text;
}

}  // namespace

BundleFile::BundleFile(const std::string& path)
    : _name(Files::NameOf(path)), _file(open(path.c_str(), O_RDONLY | O_CLOEXEC)) {
    struct stat status;
    if (_file < 0 || fstat(_file, &status) != 0)
        throw std::runtime_error("it cannot be opened");
    _size = static_cast<uint64_t>(status.st_size);
    try {
        ReadList();
    } catch (...) {
        // The destructor does not run for an object whose constructor throws.
        close(_file);
        throw;
    }
}

BundleFile::~BundleFile() {
    close(_file);
}

void BundleFile::ReadList() {
    Head head;
    std::string bytes = ReadBytes(0, sizeof(head));
    std::memcpy(&head, bytes.data(), sizeof(head));
    if (std::memcmp(head.Magic, Head().Magic, sizeof(head.Magic)) != 0)
        throw std::runtime_error("it is no bundle");
    if (head.Version != Version)
        throw std::runtime_error("it has version " + std::to_string(head.Version) + ", expected " +
                                 std::to_string(Version));
    // ListSize is not covered by a checksum, but ReadBytes compares it with the size of the file
    // before it makes room for it.
    std::string list = ReadBytes(sizeof(head), head.ListSize);
    if (ChecksumOf(list) != head.ListChecksum)
        throw std::runtime_error("its list of files is damaged");

    // Offsets are not stored; they follow from the sizes. With a list of 100 bytes the first file
    // starts at 116, and if that has 50 bytes, the next starts at 166.
    uint64_t offset = sizeof(head) + list.size();
    for (std::string_view rest = list; !rest.empty();) {
        // Braces evaluate their values from left to right, so the parts are taken in the order in
        // which Finish wrote them. Arguments in parentheses would have no fixed order.
        Entry entry{TakeText(rest), TakeText(rest), offset, Take<uint64_t>(rest), Take<uint32_t>(rest)};
        // The offset never passes _size, because the list was read in full and each earlier entry
        // was checked, so the subtraction cannot wrap around.
        if (entry.Size > _size - offset)
            throw std::runtime_error("its end is missing");
        offset += entry.Size;
        _entries.push_back(std::move(entry));
    }
    // Only now, because the index points into _entries and a growing vector would move them.
    // "cards/fire.yaml" is entered as itself, "cards/fire", "fire.yaml" and "fire".
    for (const Entry& entry : _entries) {
        for (const std::string& name : {entry.Path, Files::NameOf(entry.Path)}) {
            _byName.emplace(name, &entry);
            _byName.emplace(Files::WithoutExtension(name), &entry);
        }
    }
}

std::string BundleFile::ReadBytes(uint64_t offset, uint64_t size) const {
    // Compares without adding offset and size, as their sum could overflow.
    if (offset > _size || size > _size - offset)
        throw std::runtime_error("its end is missing");
    std::string bytes(size, '\0');
    for (uint64_t done = 0; done < size;) {
        // pread may give fewer bytes than asked for, hence the loop. It leaves the file position
        // alone, so several threads can read at once.
        ssize_t count = pread(_file, bytes.data() + done, size - done, static_cast<off_t>(offset + done));
        if (count <= 0)
            throw std::runtime_error("it cannot be read");
        done += static_cast<uint64_t>(count);
    }
    return bytes;
}

std::string BundleFile::ReadEntry(const Entry& entry) const {
    try {
        std::string bytes = ReadBytes(entry.Offset, entry.Size);
        if (ChecksumOf(bytes) != entry.Checksum)
            throw std::runtime_error("is damaged");
        return bytes;
    } catch (...) {
        // Set for a failed read as well as for a wrong checksum. It is atomic because workers may
        // read while the main thread asks.
        _isDamaged = true;
        throw;
    }
}

void BundleFile::CheckAll() const {
    for (const Entry& entry : _entries)
        ReadEntry(entry);
}

// The name as given goes first, then without its extension: "Fire.json" can still find "fire.yaml"
// by way of "fire". When several files of the kind share a name, the first in the list wins.
const BundleFile::Entry* BundleFile::Find(const std::string& kind, const std::string& name) const {
    // Packing may have given the file another extension.
    for (const std::string& wanted : {Text::ToLower(name), Text::ToLower(Files::WithoutExtension(name))}) {
        for (auto [named, last] = _byName.equal_range(wanted); named != last; ++named) {
            if (named->second->Kind == kind)
                return named->second;
        }
    }
    return nullptr;
}

const BundleFile::Entry* BundleFile::FindExactly(const File& file) const {
    std::string wanted = Text::ToLower(file.Path + file.Extension);
    for (auto [named, last] = _byName.equal_range(wanted); named != last; ++named) {
        // The index holds short names, too. Without comparing the path, "fire.yaml" would also
        // find "cards/fire.yaml".
        if (named->second->Kind == file.Kind && named->second->Path == wanted)
            return named->second;
    }
    return nullptr;
}

// None means that the file is not in the bundle; a damaged one throws.
std::optional<std::string> BundleFile::Read(const File& file) const {
    const Entry* entry = FindExactly(file);
    return entry ? std::optional(ReadEntry(*entry)) : std::nullopt;
}

// --- Writing ---

void BundleWriter::Add(std::string kind, std::string_view path, std::string bytes) {
    BundleFile::Entry entry;
    entry.Kind = std::move(kind);
    entry.Path = Text::ToLower(path);
    // Size and checksum have to be taken before the bytes are moved away. Offset stays 0, since
    // the reader works it out.
    entry.Size = bytes.size();
    entry.Checksum = ChecksumOf(bytes);
    _files.emplace_back(std::move(entry), std::move(bytes));
}

void BundleWriter::AddFile(const std::string& contentFolder, std::string_view path, std::string_view packedAs) {
    // "templates/Cards/Front.yaml" gives the kind "templates" and the name "Cards/Front.yaml". A
    // path without a slash has no kind and is reported as an error.
    size_t slash = path.find('/');
    std::string kind(path.substr(0, slash)), name(packedAs.empty() ? path.substr(slash + 1) : packedAs);
    auto bytes = slash == std::string_view::npos ? std::nullopt : Files::Read(Files::Join(contentFolder, path));
    if (!bytes) {
        Errors.push_back(std::string(path) + ": cannot be read");
        return;
    }
    if (Files::ExtensionOf(name) != ".yaml")
        return Add(kind, name, std::move(*bytes));

    // Templates and scenes are assembled first, which may read other templates from the same
    // folder. Other YAML is only parsed, and is left out when that fails. Both keep the extension
    // .yaml, though their bytes are packed.
    if (kind == ObjectAssembler::TemplateFolder || kind == ObjectAssembler::SceneFolder) {
        std::shared_ptr<const ContentSource>& source = _sources[contentFolder];
        if (!source)
            source = ContentSource::OfFolder(contentFolder);
        ContentNode roots = ObjectAssembler(*source, Errors).Assemble(*bytes, path);
        Add(kind, name, PackedContent::Write(roots));
    } else if (auto document = ContentNode::Parse(*bytes, path, Errors)) {
        Add(kind, name, PackedContent::Write(*document));
    }
}

void BundleWriter::AddRecord(std::string_view path, const Ptr<LoadedAsset>& record) {
    Add("records", std::string(path) + ".json", Json::Write(record));
}

std::string BundleWriter::Finish() const {
    std::string list;
    // The order and types that ReadList takes. An entry of kind "records" and path "a.json" needs
    // 11 + 10 + 8 + 4 = 33 bytes.
    for (const auto& [entry, bytes] : _files) {
        AppendText(list, entry.Kind);
        AppendText(list, entry.Path);
        Append(list, entry.Size);
        Append(list, entry.Checksum);
    }
    Head head;
    head.ListSize = static_cast<uint32_t>(list.size());
    head.ListChecksum = ChecksumOf(list);
    std::string out(reinterpret_cast<const char*>(&head), sizeof(head));
    out += list;
    // Has to follow the order of the list, as the reader finds each file by adding up the sizes
    // before it.
    for (const auto& [entry, bytes] : _files)
        out += bytes;
    return out;
}
