/*
 * Declares the screen that FactionSelectView opens after storing the chosen faction; Escape runs
 * back(), and a race, a name field and a glow picture form its state.
 */
#pragma once
#include "pavrel/View.h"
#include "presenter/shared/IPreloadPresenter.h"

class RaceSelection;

// A new player's second choice: race, portrait and name.
class CharacterSelectView : public PresentedView<IPreloadPresenter> {
public:
    void onEscapePressed() override { back(); }

private:
    void init() override;
    void closed() override;
    void addRaces(const std::string& faction);
    void addName();
    void activate(RaceSelection& race);
    void onNameFocus();
    void rollName();
    void accept();
    void back();

    // Null until a race is set.
    RaceSelection* _race = nullptr;  // the selected race
    std::shared_ptr<InputField> _name;
    std::shared_ptr<Image> _nameGlow;
};
