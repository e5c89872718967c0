#pragma once
#include "base/Context.h"
#include "model/prototype/Resources.h"
#include "platform/Filter.h"
#include "util/CommonRules.h"

// Small rules and styles that many screens share.
class CommonFunctionUtil : public Injectable, public CommonRules {
public:
    static Filter getRarityGlow(std::string_view rarity);
    static Filter getGreyScaleFilter();  // for things that aren't available
    static Filter getColorMatrixFilter(std::uint32_t color = 0xF0F0F0);
    static Filter createGlow(std::uint32_t color, bool inner = true, double blurX = 5, double blurY = 5);

    // Opens the page for buying palladium. If the platform has none, the player is told so, or which resources he
    // lacks.
    static void popPaywall(const Resources& missing = {});

    void inject(Context& context) override;
};
