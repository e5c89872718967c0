#pragma once
#include "base/Value.h"
#include "pavrel/View.h"
#include "presenter/shared/IUIPresenter.h"

class ChoiceList;
class FacebookAPI;
class KongregateAPI;

// Sells palladium on the platforms that have payment calls of their own: Facebook and Kongregate.
class PaywallView : public PresentedView<IUIPresenter> {
public:
    // `packages` is the platform's answer as JSON. Call this before the window is shown. If the answer can't be read or
    // reports no success, the window closes at once.
    void setUp(const std::string& packages);

private:
    void inject(Context& context) override;
    void init() override;
    void addPackage(const Value& package);
    void choose(int row);
    void buy();

    FacebookAPI* _facebook = nullptr;
    KongregateAPI* _kongregate = nullptr;
    std::string _text;
    std::vector<Value> _packages;  // the cheapest first
    std::size_t _chosen = 0;
    std::shared_ptr<ScrollArea> _area;
    std::shared_ptr<ChoiceList> _rows;
    std::vector<std::shared_ptr<BitmapButton>> _boxes;  // the rows' checkboxes; that of the chosen row is ticked
};
