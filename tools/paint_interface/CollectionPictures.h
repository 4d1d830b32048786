#pragma once

#include <vector>

#include "PaintedFile.h"

// The markers, plates and icons of the collection.
std::vector<PaintedFile> PaintCollectionPictures();
// For the pictures among them that stretch: each one's file of settings, and what stands in it.
std::vector<std::pair<std::string, std::string>> CollectionPictureSettings();
