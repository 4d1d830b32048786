#include "IndexedPng.h"

#include <png.h>

#include <algorithm>
#include <array>
#include <stdexcept>
#include <unordered_map>
#include <vector>

namespace {

constexpr size_t Channels = 4;
using Rgba = std::array<uint8_t, Channels>;

// Pixels of about the same colour.
struct Sample {
    Rgba Mean;
    int Count = 0;
};

struct Box {
    size_t Begin, End;
    int Channel = 0;
    double Spread = 0;
};

// Colours that differ only in these lowest bits count as the same.
constexpr int IgnoredBits = 3;

std::vector<Sample> CountColours(const Picture& picture) {
    struct Sum {
        std::array<int64_t, Channels> Total{};
        int Count = 0;
    };
    std::unordered_map<uint32_t, Sum> sums;
    for (size_t i = 0; i < picture.Pixels.size(); i += 4) {
        const uint8_t* pixel = &picture.Pixels[i];
        Sum& sum = sums[(pixel[3] >> IgnoredBits << 24) | (pixel[0] >> IgnoredBits << 16) |
                        (pixel[1] >> IgnoredBits << 8) | (pixel[2] >> IgnoredBits)];
        sum.Count++;
        for (size_t c = 0; c < Channels; c++)
            sum.Total[c] += pixel[c];
    }
    std::vector<Sample> samples;
    for (const auto& [key, sum] : sums) {
        auto mean = [&](size_t c) { return static_cast<uint8_t>(sum.Total[c] / sum.Count); };
        samples.push_back({{mean(0), mean(1), mean(2), mean(3)}, sum.Count});
    }
    // The map has an order of its own.
    std::ranges::sort(samples, {}, &Sample::Mean);
    return samples;
}

// How much a box would gain by being split, and along which channel.
Box Measure(const std::vector<Sample>& samples, size_t begin, size_t end) {
    Box box{begin, end};
    double pixels = 0;
    std::array<double, Channels> sum{}, squares{};
    for (size_t i = begin; i < end; i++) {
        const double count = samples[i].Count;
        pixels += count;
        for (size_t c = 0; c < Channels; c++) {
            sum[c] += count * samples[i].Mean[c];
            squares[c] += count * samples[i].Mean[c] * samples[i].Mean[c];
        }
    }
    for (size_t c = 0; c < Channels; c++) {
        double spread = squares[c] - (sum[c] * sum[c] / pixels);
        if (end - begin > 1 && spread > box.Spread) {
            box.Spread = spread;
            box.Channel = static_cast<int>(c);
        }
    }
    return box;
}

Rgba MeanOf(const std::vector<Sample>& samples, const Box& box) {
    int64_t pixels = 0;
    std::array<int64_t, Channels> sum{};
    for (size_t i = box.Begin; i < box.End; i++) {
        pixels += samples[i].Count;
        for (size_t c = 0; c < Channels; c++)
            sum[c] += int64_t{samples[i].Count} * samples[i].Mean[c];
    }
    auto mean = [&](size_t c) { return static_cast<uint8_t>(sum[c] / pixels); };
    return {mean(0), mean(1), mean(2), mean(3)};
}

std::vector<Rgba> ChooseColours(const Picture& picture, size_t most) {
    std::vector<Sample> samples = CountColours(picture);
    std::vector<Box> boxes = {Measure(samples, 0, samples.size())};
    while (boxes.size() < most) {
        auto widest = std::ranges::max_element(boxes, {}, &Box::Spread);
        if (widest->Spread <= 0)
            break;
        const Box box = *widest;
        auto channel = static_cast<size_t>(box.Channel);
        uint8_t mean = MeanOf(samples, box)[channel];
        auto first = samples.begin() + static_cast<ptrdiff_t>(box.Begin);
        auto last = samples.begin() + static_cast<ptrdiff_t>(box.End);
        auto middle = std::partition(first, last, [&](const Sample& s) { return s.Mean[channel] <= mean; });
        auto split = static_cast<size_t>(middle - samples.begin());
        if (split == box.End)
            split--;
        *widest = Measure(samples, box.Begin, split);
        boxes.push_back(Measure(samples, split, box.End));
    }
    std::vector<Rgba> colours;
    for (const Box& box : boxes)
        colours.push_back(MeanOf(samples, box));
    return colours;
}

uint8_t FindNearest(const std::vector<Rgba>& colours, const Rgba& pixel) {
    auto distance = [&](const Rgba& colour) {
        int red = colour[0] - pixel[0], green = colour[1] - pixel[1], blue = colour[2] - pixel[2];
        int alpha = colour[3] - pixel[3];
        return (3 * red * red) + (4 * green * green) + (2 * blue * blue) + (4 * alpha * alpha);
    };
    return static_cast<uint8_t>(std::ranges::min_element(colours, {}, distance) - colours.begin());
}

Rgba Dithered(const Rgba& pixel, size_t x, size_t y) {
    constexpr int Order[4][4] = {{0, 8, 2, 10}, {12, 4, 14, 6}, {3, 11, 1, 9}, {15, 7, 13, 5}};
    // How much lighter the last pixel of the order gets than the first.
    constexpr int Reach = 12;
    Rgba dithered = pixel;
    for (uint8_t& channel : dithered)
        channel = static_cast<uint8_t>(std::clamp(channel + ((2 * Order[y % 4][x % 4] - 15) * Reach / 30), 0, 255));
    if (pixel[3] == 255)
        dithered[3] = 255;
    return dithered;
}

}  // namespace

std::string EncodeIndexedPng(const Picture& picture, Gradients gradients) {
    std::vector<Rgba> colours = ChooseColours(picture, 232);
    std::unordered_map<uint32_t, uint8_t> known;
    std::vector<uint8_t> indices;
    indices.reserve(picture.Pixels.size() / 4);
    for (size_t i = 0; i < picture.Pixels.size(); i += 4) {
        const size_t index = i / 4, width = static_cast<size_t>(picture.Width);
        Rgba pixel{picture.Pixels[i], picture.Pixels[i + 1], picture.Pixels[i + 2], picture.Pixels[i + 3]};
        if (gradients == Gradients::Dithered && pixel[3] != 0)
            pixel = Dithered(pixel, index % width, index / width);
        uint32_t key = (pixel[3] << 24) | (pixel[0] << 16) | (pixel[1] << 8) | pixel[2];
        auto [entry, isNew] = known.try_emplace(key);
        if (isNew)
            entry->second = FindNearest(colours, pixel);
        indices.push_back(entry->second);
    }

    for (Rgba& colour : colours) {
        for (size_t c = 0; picture.IsPremultiplied && colour[3] > 0 && c < 3; c++)
            colour[c] = static_cast<uint8_t>(std::min(255, colour[c] * 255 / colour[3]));
    }

    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<uint32_t>(picture.Width);
    image.height = static_cast<uint32_t>(picture.Height);
    image.format = PNG_FORMAT_RGBA_COLORMAP;
    image.colormap_entries = static_cast<uint32_t>(colours.size());
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image) + 1024;
    std::string file(size, '\0');
    if (!png_image_write_to_memory(&image, file.data(), &size, 0, indices.data(), -picture.Width, colours.data()))
        throw std::runtime_error(image.message);
    file.resize(size);
    return file;
}
