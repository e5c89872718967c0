#pragma once
#include "model/prototype/Resources.h"
#include "pavrel/View.h"

// Offers missing resources for palladium, or tells what a thing gives back that is about to be scrapped.
class ResourceModalView : public View {
public:
    void setUp(const Resources& missing, int premiumCost, Action onConfirm);
    void setUpRefund(const Resources& refund, const std::string& action, Action onConfirm);  // its title and its button

private:
    void init() override;
    void addAmounts();

    Resources _amounts;
    int _premiumCost = 0;
    bool _isRefund = false;
    std::string _titleText = "CodeString.Alert.BuyResources.Title", _actionText = "CodeString.Shared.GetResources";
    Action _onConfirm;
};
