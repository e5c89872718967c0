#pragma once

// Paid from the base, done at once for premium currency, or premium currency for what the base lacks.
struct PurchaseTypeEnum {
    static constexpr int NORMAL = 0;
    static constexpr int INSTANT = 1;
    static constexpr int GET_RESOURCES = 2;
};
