#pragma once

// How something is paid: with the base's resources (NORMAL), with palladium and finished at once (INSTANT), or with
// palladium for the resources that are missing (GET_RESOURCES).
enum class PurchaseTypeEnum : int {
    NORMAL = 0,
    INSTANT = 1,
    GET_RESOURCES = 2,
};
