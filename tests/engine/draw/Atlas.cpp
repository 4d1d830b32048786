/*
 * Checks that an AtlasPage gives out places that neither overlap nor leave the page, over
 * thousands of random steps, and that it is whole again once they are all given back.
 */
#include "engine/draw/Atlas.h"

#include <random>

#include <gtest/gtest.h>

namespace {

struct Taken {
    AtlasPage::Spot Spot;
    int Width, Height;
};

// Edges that only touch do not count: a width of 8 at X 0 leaves X 8 free.
bool Overlap(const Taken& a, const Taken& b) {
    return a.Spot.X < b.Spot.X + b.Width && b.Spot.X < a.Spot.X + a.Width && a.Spot.Y < b.Spot.Y + b.Height &&
           b.Spot.Y < a.Spot.Y + a.Height;
}

TEST(AtlasPage, PicturesComeAndGoWithoutOverlapping) {
    constexpr int Size = 512;
    AtlasPage page(Size);
    std::vector<Taken> taken;
    std::mt19937 random(1);
    for (int step = 0; step < 4000; ++step) {
        // Widths run from 8 to 96 and heights from 8 to 48, in steps of 8. The fixed seed repeats
        // them in each run.
        int width = 8 + 8 * static_cast<int>(random() % 12), height = 8 + 8 * static_cast<int>(random() % 6);
        auto spot = page.Take(width, height);
        if (!spot || random() % 3 == 0) {
            // May equal the size, and then nothing is freed. The + 1 also avoids a division by
            // zero while nothing is taken.
            size_t gone = random() % (taken.size() + 1);
            if (gone < taken.size()) {
                page.Free(taken[gone].Spot);
                taken.erase(taken.begin() + static_cast<ptrdiff_t>(gone));
            }
        }
        if (!spot)
            continue;
        Taken added{*spot, width, height};
        EXPECT_LE(spot->X + width, Size);
        EXPECT_LE(spot->Y + height, Size);
        for (const Taken& other : taken)
            ASSERT_FALSE(Overlap(added, other)) << step;
        taken.push_back(added);
    }
    EXPECT_GT(taken.size(), 40u);

    for (const Taken& left : taken)
        page.Free(left.Spot);
    // Works only if the freed places have grown together again into one of full size.
    EXPECT_TRUE(page.Take(Size, Size)) << "an empty page has room for anything";
}

}  // namespace
