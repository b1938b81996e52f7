#pragma once
#include "ui/MergedImage.h"
#include "ui/PopupUIBase.h"

// An explanation in pictures: a few words below each, and one leads to the next.
class PictureTip : public PopupUIBase {
protected:
    struct Step {
        std::string picture, text, count = {};
        std::vector<MergedImage::MergedImageItem> pictures = {}; // in its place: several, in shares of the room
    };
    // Gives the room below them, if more than the pictures is to be seen.
    Rect Tell(std::string title, const std::vector<Step>& steps, float more = 0);
};

// What morning light and dew are good for, and what the joker star can do: by their names.
void InstallInfoTips();
