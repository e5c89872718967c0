#pragma once
#include "model/prototype/Resources.h"
#include "pavrel/View.h"

// Offers missing resources for palladium, or only names them. Or shows which resources the player gets back for
// recycling a building or scrapping a ship.
class ResourceModalView : public View {
public:
    void setUp(const Resources& missing, int premiumCost, Action onConfirm);
    void setUpMissing(const Resources& missing);  // without an offer
    // `action` is the text key of the title and of the button, `item` names what the player gives up
    void setUpRefund(const Resources& refund, const std::string& action, const std::string& item, Action onConfirm);

private:
    void init() override;
    void addAmounts();

    Resources _amounts;
    int _premiumCost = 0;
    bool _isRefund = false;
    std::string _item;
    std::string _titleText = "CodeString.Alert.BuyResources.Title", _bodyText = "CodeString.Alert.BuyResources.Body";
    std::string _actionText = "CodeString.Shared.GetResources";  // empty if nothing is offered
    Action _onConfirm;
};
