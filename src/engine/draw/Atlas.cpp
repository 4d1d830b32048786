/*
 * Packs pictures into a few shared GL textures and hands out slots for them. Reserve finds room on
 * a page and records an entry, and Fill uploads the picture with its margin in several sizes. Find
 * turns a slot into a place and marks the entry as seen in the current frame, which NextFrame
 * counts. When room runs short, entries that went unseen are dropped, and Find returns null for
 * their slots from then on. Everything is kept in one Contents, and whatever touches textures
 * needs the current GL context.
 */
#include "engine/draw/Atlas.h"

#include <algorithm>
#include <cstring>
#include <utility>

#include <epoxy/gl.h>

#include "base/Log.h"
#include "engine/draw/DrawCounters.h"
#include "engine/draw/GraphicsDevice.h"

namespace {

// Smaller copies of each picture, for drawing it smaller. A picture's edge is repeated around it, so that its
// neighbours never shine in: half a pixel of the smallest copy.
constexpr int Levels = 4;
// One pixel of the smallest copy covers 8 of the full picture. Sizes are multiples of this, and
// therefore spots too, so that both stay whole numbers at each level.
constexpr int Grid = 1 << (Levels - 1);
constexpr int Margin = Grid / 2;

// Frames without being seen after which a picture may go.
constexpr uint32_t KeptFrames = 30;

// Entries are used again but not erased, because the generation has to outlive the picture. It
// grows with each Reserve.
struct Entry {
    AtlasPlace Place;
    AtlasPage::Spot Spot;
    uint32_t Generation = 0;
    uint32_t LastSeen = 0;
    bool IsTaken = false;
};

struct Page {
    GLuint Texture;
    AtlasPage Room{Atlas::PageSize};
};

struct Contents {
    std::vector<Page> Pages;
    // How pictures are read at present: see Atlas::Prepare.
    GLint Filter = GL_LINEAR;
    std::vector<Entry> Entries;
    std::vector<uint32_t> Free;
    uint32_t Frame = 0;
    uint32_t LastNumber = 0;
    bool HasWarned = false;
};

// Never destroyed, so slots can still be removed while other static objects are being destroyed.
Contents& The() {
    static Contents& contents = *new Contents;
    return contents;
}

// A slot is the place of its entry, counted from 1, and above these bits the entry's generation: so an old slot never
// finds the picture that came after its own.
constexpr uint32_t IndexBits = 20;
constexpr uint32_t IndexMask = (1u << IndexBits) - 1;

// Index 4 in generation 3 gives 5 | 3 << 20 = 3145733. Only the lower 12 bits of the generation
// fit, the rest are shifted out.
uint32_t SlotOf(uint32_t index) {
    return (index + 1) | The().Entries[index].Generation << IndexBits;
}

Entry* EntryOf(uint32_t slot) {
    // For 0 in the lower bits this wraps around to the largest number, which the check of the size
    // then refuses.
    uint32_t index = (slot & IndexMask) - 1;
    if (slot == 0 || index >= The().Entries.size())
        return nullptr;
    Entry& entry = The().Entries[index];
    // Compares just the 12 bits of the generation that a slot can hold.
    return entry.IsTaken && (entry.Generation & (~0u >> IndexBits)) == slot >> IndexBits ? &entry : nullptr;
}

// Adds the margin on both sides and rounds up to the grid: 10 becomes 24, and 512 becomes 520, of
// which four fill a page of 2080.
int RoundUp(int size) {
    return (size + 2 * Margin + Grid - 1) / Grid * Grid;
}

// Colours times alpha, with the edge repeated outwards.
Picture WithMargin(const Picture& picture) {
    Picture result(RoundUp(picture.Width), RoundUp(picture.Height));
    for (int y = 0; y < result.Height; ++y) {
        // Rows above and below the picture take its first or last row. What rounding added on the
        // right and at the end is filled with the edge as well.
        const uint8_t* row = picture.At(0, std::clamp(y - Margin, 0, picture.Height - 1));
        uint8_t* to = result.At(0, y);
        std::memcpy(to + size_t{4} * Margin, row, size_t{4} * picture.Width);
        for (int x = 0; x < Margin; ++x)
            std::memcpy(to + size_t{4} * x, row, 4);
        for (int x = Margin + picture.Width; x < result.Width; ++x)
            std::memcpy(to + size_t{4} * x, row + size_t{4} * (picture.Width - 1), 4);
    }
    if (!picture.IsPremultiplied)
        result.Premultiply();
    return result;
}

void ActivateUnitOf(size_t page) {
    glActiveTexture(GL_TEXTURE0 + Atlas::FirstTextureUnit + static_cast<GLenum>(page));
}

// Writes to the texture of the active unit, so ActivateUnitOf must come first.
void Upload(const Picture& picture, int level, AtlasPage::Spot spot) {
    glTexSubImage2D(GL_TEXTURE_2D, level, spot.X >> level, spot.Y >> level, picture.Width, picture.Height, GL_RGBA,
                    GL_UNSIGNED_BYTE, picture.Pixels.data());
    Counters().BytesUploaded += static_cast<int64_t>(picture.Pixels.size());
}

// Pages never change their size: copying what they hold would take longer than a frame.
void AddPage() {
    Contents& atlas = The();
    Page page{};
    glGenTextures(1, &page.Texture);
    // Also to the units of later pages: drivers translate a program again when a unit that it knows is no longer empty.
    for (size_t unit = Atlas::MostPages; unit-- > atlas.Pages.size();) {
        // Counts down, so the new page's own unit is the last one and stays active for the calls
        // below. Later pages replace the binding in their units.
        ActivateUnitOf(unit);
        glBindTexture(GL_TEXTURE_2D, page.Texture);
    }
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, Levels - 1);
    for (int level = 0; level < Levels; ++level) {
        int size = Atlas::PageSize >> level;
        glTexImage2D(GL_TEXTURE_2D, level, GL_RGBA8, size, size, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    }
    GraphicsDevice::SharpenTilted(GL_TEXTURE_2D);
    // Starts with the filter that the other pages have, since Prepare does nothing as long as the
    // filter stays the same.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, atlas.Filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glActiveTexture(GL_TEXTURE0);
    atlas.Pages.push_back(std::move(page));
}

std::optional<AtlasPlace> TakeFromPages(int width, int height, AtlasPage::Spot& spot) {
    auto& pages = The().Pages;
    for (size_t page = 0; page < pages.size(); ++page) {
        if (auto found = pages[page].Room.Take(width, height)) {
            spot = *found;
            return AtlasPlace{.Page = static_cast<int>(page), .Part = {}};
        }
    }
    return {};
}

// True when anything went.
bool DropUnseen(uint32_t frames) {
    bool hasDropped = false;
    auto& entries = The().Entries;
    for (uint32_t i = 0; i < entries.size(); ++i) {
        // With 0 frames everything goes that wasn't seen or reserved in the current frame. Remove
        // leaves the size of Entries alone, so the loop may go on.
        if (entries[i].IsTaken && The().Frame - entries[i].LastSeen > frames) {
            Atlas::Remove(SlotOf(i));
            hasDropped = true;
        }
    }
    return hasDropped;
}

// Tries the cheapest way first: free room, then room of pictures unseen for more than 30 frames,
// then a new page, and at last room of whatever this frame hasn't used yet.
std::optional<AtlasPlace> TakeRoom(int width, int height, AtlasPage::Spot& spot) {
    auto place = TakeFromPages(width, height, spot);
    if (!place && DropUnseen(KeptFrames))
        place = TakeFromPages(width, height, spot);
    if (!place && The().Pages.size() < Atlas::MostPages) {
        AddPage();
        place = TakeFromPages(width, height, spot);
    }
    if (!place && DropUnseen(0))
        place = TakeFromPages(width, height, spot);
    return place;
}

uint32_t TakeEntry() {
    Contents& atlas = The();
    if (atlas.Free.empty()) {
        atlas.Entries.emplace_back();
        return static_cast<uint32_t>(atlas.Entries.size()) - 1;
    }
    uint32_t index = atlas.Free.back();
    atlas.Free.pop_back();
    return index;
}

}  // namespace

uint32_t Atlas::Put(const Picture& picture) {
    uint32_t slot = Reserve(picture.Width, picture.Height);
    // Without room the slot is 0, and Fill ignores it.
    Fill(slot, picture);
    return slot;
}

uint32_t Atlas::Reserve(int width, int height) {
    AtlasPage::Spot spot{};
    auto place = TakeRoom(RoundUp(width), RoundUp(height), spot);
    if (!place) {
        if (!std::exchange(The().HasWarned, true))
            Log::Warning("More pictures are in sight than the graphics device holds; some are left out.");
        return 0;
    }
    constexpr float Texel = 1.f / PageSize;
    // Part leaves out the margin: a picture at spot 0 begins at 4 / 2080.
    place->Part = {static_cast<float>(spot.X + Margin) * Texel, static_cast<float>(spot.Y + Margin) * Texel,
                   static_cast<float>(width) * Texel, static_cast<float>(height) * Texel};

    place->Number = ++The().LastNumber;

    // Taken before the reference below, because a new entry may move the whole vector.
    uint32_t index = TakeEntry();
    Entry& entry = The().Entries[index];
    entry = {*place, spot, entry.Generation + 1, The().Frame, true};
    return SlotOf(index);
}

// The picture must have the size that was reserved; it isn't checked here. A slot whose entry has
// gone is skipped.
void Atlas::Fill(uint32_t slot, const Picture& picture) {
    const Entry* entry = EntryOf(slot);
    if (!entry)
        return;
    ActivateUnitOf(static_cast<size_t>(entry->Place.Page));
    Picture copy = WithMargin(picture);
    for (int level = 0; level < Levels; ++level) {
        // The spot is halved along with the copy: 24 at full size is 12, 6 and 3 on the smaller
        // levels.
        Upload(copy, level, entry->Spot);
        if (level + 1 < Levels)
            copy = copy.Halved();
    }
    glActiveTexture(GL_TEXTURE0);
}

void Atlas::Remove(uint32_t slot) {
    Entry* entry = EntryOf(slot);
    if (!entry)
        return;
    The().Pages[static_cast<size_t>(entry->Place.Page)].Room.Free(entry->Spot);
    entry->IsTaken = false;
    The().Free.push_back((slot & IndexMask) - 1);
}

const AtlasPlace* Atlas::Find(uint32_t slot) {
    Entry* entry = EntryOf(slot);
    if (!entry)
        return nullptr;
    // Keeps the picture from being dropped for the rest of this frame. The pointer leads into
    // Entries, so it may dangle after the next Reserve.
    entry->LastSeen = The().Frame;
    return &entry->Place;
}

void Atlas::Prepare(bool shrinks) {
    Contents& atlas = The();
    // With a software renderer each point is read from one level instead of being blended from
    // two.
    GLint smooth = GraphicsDevice::Current().IsSoftware ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR_MIPMAP_LINEAR;
    GLint filter = shrinks ? smooth : GL_LINEAR;
    // The filter belongs to each texture, so a change has to visit all pages; without one nothing
    // is sent.
    if (std::exchange(atlas.Filter, filter) == filter)
        return;
    for (size_t page = 0; page < atlas.Pages.size(); ++page) {
        ActivateUnitOf(page);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
    }
    glActiveTexture(GL_TEXTURE0);
}

void Atlas::NextFrame() {
    ++The().Frame;
}

void Atlas::Open() {
    AddPage();
}

void Atlas::Close() {
    Contents& atlas = The();
    for (const Page& page : atlas.Pages)
        glDeleteTextures(1, &page.Texture);
    atlas.Pages.clear();
    atlas.Free.clear();
    // Entries keep their generation, so slots from before don't find pictures that are put after
    // the next Open. The list of free ones was emptied first, so no index is in it twice.
    for (uint32_t i = 0; i < atlas.Entries.size(); ++i) {
        atlas.Entries[i].IsTaken = false;
        atlas.Free.push_back(i);
    }
}
