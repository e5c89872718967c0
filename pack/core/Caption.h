#pragma once
#include <string>

#include "pack/core/Image.h"

// The small plain text under the pictures of a contact sheet.
int captionWidth(const std::string& text);
void writeCaption(Image& image, const std::string& text, int x, int y);
