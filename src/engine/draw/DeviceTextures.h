#pragma once

#include "engine/draw/Atlas.h"
#include "engine/draw/PictureFile.h"
#include "engine/draw/Texture.h"

// The graphics device's copies of textures. All but `Forget` need an open device.
class DeviceTextures {
public:
    // None for textures that must stand alone: large or changing ones, and targets.
    static const AtlasPlace* FindInAtlas(const Texture& texture);
    // Workers decode the pictures for which `FindInAtlas` has found a place. Waits for them and copies them there.
    static void FillAtlas();
    // False when that is not known.
    static bool IsOpaque(const Texture& texture);
    // Differs for each texture and for each picture that it shows. The texture counts as drawn in this frame.
    static uint64_t PictureNumber(const Texture& texture);
    // Copies the picture over when it is new. `repeats`: outside of 0..1, instead of continuing its edge.
    static void Bind(const Texture& texture, bool repeats = false);
    // The target gets a picture of its own on the device, and depth.
    static uint32_t FramebufferOf(const Texture& target);
    static Picture Read(const Texture& target);

    // Large pictures that were not seen for long go when all of them take much. Their files bring them back.
    static void NextFrame();
    static void Forget(DeviceCopy& copy);
    // All copies are gone: each texture is copied again when it is next drawn.
    static void DeviceWasLost();

private:
    static bool HasCopy(const Texture& texture);
    // Begins on a worker. None for what has its pixels already.
    static std::shared_ptr<PictureFile> DecodeAhead(const Texture& texture);
    static std::vector<Picture> TakePictures(const Texture& texture);
    // Into the bound texture.
    static void Upload(const Texture& texture);
};
