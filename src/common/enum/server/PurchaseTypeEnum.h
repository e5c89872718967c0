#pragma once

// How something is paid: with the base's resources (NORMAL), with palladium and finished at once (INSTANT), or with
// palladium for the resources that are missing (GET_RESOURCES).
struct PurchaseTypeEnum {
    static constexpr int NORMAL = 0;
    static constexpr int INSTANT = 1;
    static constexpr int GET_RESOURCES = 2;
};
