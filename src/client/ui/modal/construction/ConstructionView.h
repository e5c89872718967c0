#pragma once
#include "pavrel/View.h"
#include "presenter/starbase/IConstructionPresenter.h"

class AccordianComponent;

// Three catalogues: buildings, research, and the modules that fit into a slot.
class ConstructionView : public PresentedView<IConstructionPresenter> {
public:
    enum Mode { BUILD, COMPONENT, RESEARCH };
    // Opens the buildings or the research. Without a group, opens the group that the player last viewed. Call this
    // before the window is shown.
    void openOn(Mode mode, const std::string& group = "", const std::string& item = "");

    // Opens the list of modules for a slot. `pick` is called with the chosen module, or with null if the slot is to be
    // emptied. Example:
    //
    //     view.openOn(_ship, slot, whileAlive(this, [=, this](auto& module) { equip(slot, module); }));
    using Pick = std::function<void(const PrototypeVOPtr& module)>;
    void openOn(std::shared_ptr<EquippedVO> owner, const std::string& slot, Pick pick);

    static std::string nameOfSlot(const std::string& slotType);  // a text key

private:
    void init() override;
    void addFilters();
    void choose(const std::string& group, const std::string& item);
    void refresh();
    bool isKindTaken() const;
    const char* whyEmpty() const;
    PrototypeList items() const;
    void open(const PrototypeVOPtr& item);
    void pick(const PrototypeVOPtr& module);
    std::shared_ptr<Widget> building(const PrototypeVOPtr& item);
    std::shared_ptr<Widget> research(const PrototypeVOPtr& item);
    std::shared_ptr<Widget> module(const PrototypeVOPtr& item);

    Mode _mode = BUILD;
    std::string _group, _item;
    std::shared_ptr<EquippedVO> _owner;
    std::string _slot;
    PrototypeVOPtr _installed;  // the module that is in the slot now; null for none
    Pick _pick;
    std::vector<std::string> _places;  // positions of the stats, which all rows share: see StatColumns
    std::shared_ptr<AccordianComponent> _groups;
    std::shared_ptr<Label> _heading, _empty;
    std::shared_ptr<ScrollList> _rows;
};
