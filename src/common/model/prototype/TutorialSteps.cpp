/*
 * Keeps the script of the tutorial as a table and turns it into a list of records. STEPS holds
 * only plain constants, so numberOf() can search it while compiling; the constants of TutorialStep
 * come from that search and follow their steps when rows are added. tutorialSteps() copies the
 * rows in the same order, so such a constant is also the position of its record in the returned
 * list. Neighbouring rows depend on each other through their triggers, delays and missions, so
 * moving a row can upset the one before or behind it.
 */
#include "model/prototype/TutorialSteps.h"

#include <string_view>

#include "enum/MoodEnum.h"

namespace {

using enum MoodEnum;

// These paths of screens leave tutorialSteps() unchanged as "uiID". They are texts, so the
// compiler won't notice if one no longer fits its screen.
constexpr const char* BATTLE_END = "com.ui.modal.battle.BattleEndView";
constexpr const char* BRIDGE = "com.ui.hud.shared.bridge.BridgeView";
constexpr const char* COMMAND = "com.ui.hud.shared.command.CommandView";
constexpr const char* CONSTRUCTION = "com.ui.modal.construction.ConstructionView";
constexpr const char* CONSTRUCTION_INFO = "com.ui.modal.construction.ConstructionInfoView";
// The three steps on this screen each come directly after one with selectFleet, selectBase or
// selectBuilding, and each has the trigger selectContextMenu itself.
constexpr const char* CONTEXT_MENU = "com.ui.core.component.contextmenu.ContextMenu";
constexpr const char* DOCK = "com.ui.modal.dock.DockView";
// Cutouts on this screen have two parts, such as "CodeString.Controls.Shipyard/Open". Those that
// end with "/Open" go with TO_SHIPYARD or TO_FLEETS, while "/Tab" and "/Job" need only a rotation.
constexpr const char* ENGINEERING = "com.ui.hud.shared.engineering.EngineeringView";
constexpr const char* PLAYER = "com.ui.hud.shared.PlayerView";
constexpr const char* SECTOR = "com.ui.hud.sector.SectorView";
// Step 41 spells this path out again in its closeView trigger, so change both together.
constexpr const char* SHIPYARD = "com.ui.modal.shipyard.ShipyardView";
constexpr const char* SHIP_SELECTION = "com.ui.modal.dock.ShipSelectionView";
// The closeView triggers of steps 29, 46 and 54 repeat this path inside longer texts, where the
// constant can't be used. Change them together.
constexpr const char* STORE = "com.ui.modal.store.StoreView";

constexpr const char* FIRST_ROW = "Row0";  // first row of a list
// Degrees, clockwise on the screen: at 0 the arrow comes from the left and points right, at 90 it
// comes from above and points down. The texts are passed on as they are.
constexpr const char *FROM_LEFT = "0", *FROM_ABOVE = "90", *FROM_RIGHT = "180", *FROM_BELOW = "-90";
// These end on the button itself, as the handle of its drawer lies below it.
constexpr const char *TO_SHIPYARD = "399,27,-90", *TO_FLEETS = "560,27,-90";

// The rows of STEPS fill these members by position. Seven texts follow each other here, so
// swapping two of them still compiles but puts the values of each row into the wrong members. All
// members must stay usable at compile time, or numberOf() can't read the table.
struct Step {
    // Not a key, as steps may share it: 306042 belongs to steps 43 and 44, and 411060 to steps 60
    // and 61. To refer to one step, use its position in STEPS.
    int id;
    // Names repeat too, such as "Substep". numberOf() finds only the first step with a name, so a
    // name that it is given must not turn up in an earlier row.
    const char* name;
    // Empty if the step brings no text of its own. Two steps share "FTE.FleetIntro", and a search
    // for it would end at the first, step 49.
    const char* dialogue;  // text key; the title's key ends with ".Title"
    // Without the extension, which tutorialSteps() adds. Text and voice don't depend on each
    // other: step 8 has a voice but no text, and step 51 has a text but no voice.
    const char* voice;     // file below "sounds/vo/fte/"
    // One of the paths above, or empty. Step 53 has a cutout without a screen, and gives it as a
    // box.
    const char* screen;
    // The box "31,135,225,35" of step 53 reaches from 31 to 256 across and from 135 to 170 down,
    // as its last two numbers are a size and not a corner.
    const char* cutout;  // name of the only part of the screen that takes clicks, or a box: x, y, width, height
    // Empty in just those steps that have no cutout. "-90" is a rotation alone, while "399,27,-90"
    // also gives the place.
    const char* arrow;   // its rotation, or x, y and rotation
    // Separated by commas, with an argument behind "|":
    // "closeView|com.ui.modal.store.StoreView,forceNextStep" is two triggers, the first with an
    // argument. Their order counts, because checkForMission can hold up those behind it.
    const char* triggers;
    // Steps directly behind one with checkForMission have a delay, so that the remaining triggers
    // of that step run first. Step 18 can do with 0, because checkForMission is the last trigger
    // of step 17 and leaves nothing to run late.
    int delay;             // milliseconds
    // Names separated by commas, one for each of the prefixes ROZ, VUR and SOV; step 63 lists
    // three for each. Every step with checkForMission needs an entry here. Step 2 has one as well,
    // but with forceMissionComplete.
    const char* missions;  // missions for which the step waits
    // False in all steps with checkForMission, so that a mission's progress can carry the player
    // past them.
    bool anchor;           // whether a mission's progress may not skip this step
    // Goes into the record as a number, so reordering MoodEnum changes what the records contain.
    MoodEnum mood;
};

// A new step may stand anywhere except in three places, which PrototypeModelTest checks:
// - directly before a step with progressOnStateChange, as that one must be shown when the player arrives;
// - directly behind a step with checkForMission, unless the new one has a delay: otherwise the remaining triggers of
//   that step would run later, and disable the new one's button;
// - directly before a step that points at a context menu, as the player's next click would close the menu.
// A new step gets the id of the step before it, as servers know only these ids. Its voice is a new lesson at the end of
// LESSONS in pack/sound/Voices.cpp. Tests of the training also refer to steps by number.
// clang-format off
constexpr Step STEPS[] = {
    {300000, "START", "", "", "", "", "", "showTipModal", 20, "", false, NEUTRAL},
    {300001, "Combat Intro", "FTE.CombatIntro", "FTE_001", "", "", "", "", 0, "", false, SMILE},
    {300002, "Combat Initiated", "", "", "", "", "", "forceMissionComplete,disableNext", 0, "FTE_VUR_Starting_Mission,FTE_SOV_Starting_Mission,FTE_ROZ_Starting_Mission", false, NEUTRAL},
    {301002, "Combat Initiated", "FTE.CombatInitiated", "FTE_002", "", "", "", "checkFleetInBattle", 5, "", false, SURPRISED},
    {301003, "Combat Initiated", "", "", SECTOR, "JoinBattle", FROM_BELOW, "", 0, "", false, SURPRISED},
    {301004, "Combat Movement 2", "", "", "", "", "", "hideDialogue,hideOverlay,progressOnStateChange", 0, "", false, SURPRISED},
    {301005, "Combat Movement", "FTE.CombatSelection", "FTE_003", "", "", "", "pauseBattle,centerOnFleets,disableNext,pressWASD,toastImage|WASD_Keys.png", 0, "", false, NEUTRAL},
    {301006, "Combat Movement 2", "FTE.FiringRange", "FTE_004", "", "", "", "killToast,moveToFleet", 0, "", false, NEUTRAL},
    {301007, "Combat Movement 3", "", "VO_FTE_Combat_003_Click_To_Move", "", "", "", "unpauseBattle,centerOnFleets,pointToCenterOfScreen,waitForMove", 0, "", false, SERIOUS},
    {301008, "Combat Active", "", "", "", "", "", "hideDialogue,hideOverlay,notifyOnBattleEnd", 0, "", true, SERIOUS},
    {301009, "Combat End", "FTE.CombatEnd", "FTE_005", "", "", "", "", 0, "", true, SMILE},
    {301010, "Looting/Rewards", "FTE.LootingRewards", "FTE_006", "", "", "", "highlightUI|lootHolder", 0, "", true, NEUTRAL},
    {301011, "Combat Targeting 3", "", "", BATTLE_END, "Ok", FROM_ABOVE, "hideDialogue", 0, "", true, NEUTRAL},
    {301012, "Combat Targeting 3", "", "", "", "", "", "hideOverlay,progressOnStateChange", 0, "", true, NEUTRAL},
    {301013, "Substep", "", "", "", "", "", "checkForMission,disableNext", 0, "FTE_VUR_Dock,FTE_SOV_Dock,FTE_ROZ_Dock", false, NEUTRAL},
    {302014, "Recall", "FTE.Recall", "FTE_007", "", "", "", "selectFleet,disableNext", 5, "", false, NEUTRAL},
    {302015, "Substep", "", "", CONTEXT_MENU, "CodeString.ContextMenu.Sector.Recall", FROM_LEFT, "selectContextMenu,followFleet", 0, "", true, NEUTRAL},
    {302016, "Substep", "", "", "", "", "", "hideDialogue,checkForMission", 0, "FTE_ROZ_Upgrade_Shipyard_Begin,FTE_VUR_Upgrade_Shipyard_Begin,FTE_SOV_Upgrade_Shipyard_Begin", false, NEUTRAL},
    {303017, "Enter Base", "FTE.EnterBase", "FTE_008", "", "", "", "selectBase,disableNext", 0, "", true, SMILE},
    {303018, "Substep", "", "", CONTEXT_MENU, "CodeString.ContextMenu.Sector.Enter", FROM_LEFT, "selectContextMenu", 0, "", true, SMILE},
    {303019, "Substep", "", "", "", "", "", "hideDialogue,hideOverlay,progressOnStateChange", 0, "", true, SMILE},
    {303020, "Greeting", "FTE.Greeting", "FTE_009", "", "", "", "", 0, "", true, SMILE},
    {303021, "Base Intro", "FTE.RewardIntro", "FTE_010", "", "", "", "highlightUI|HardCurrency", 0, "", true, SERIOUS},
    {303022, "Shipyard Upgrade", "FTE.ShipyardIntro", "FTE_011", "", "", "", "selectBuilding|ConstructionBay", 5, "", false, NEUTRAL},
    {303023, "Subtask", "", "", CONTEXT_MENU, "CodeString.ContextMenu.Starbase.Upgrade", FROM_LEFT, "selectContextMenu", 0, "", false, NEUTRAL},
    {303024, "Shipyard Upgrade 1 Click", "", "", CONSTRUCTION_INFO, "Order", FROM_ABOVE, "hideDialogue", 0, "", true, NEUTRAL},
    {303025, "Interlude", "", "", "", "", "", "checkForMission,disableNext", 0, "FTE_ROZ_Upgrade_Shipyard,FTE_VUR_Upgrade_Shipyard,FTE_SOV_Upgrade_Shipyard", false, NEUTRAL},
    {304026, "Shipyard Upgrade 2", "FTE.ShipyardInstant", "FTE_012", PLAYER, "Store", FROM_BELOW, "", 5, "", false, NEUTRAL},
    {304027, "Shipyard Upgrade 4 Click", "", "", STORE, FIRST_ROW, FROM_LEFT, "", 0, "", false, NEUTRAL},
    {304028, "Subtask", "", "", "", "", "", "closeView|com.ui.modal.store.StoreView,forceNextStep", 0, "", true, NEUTRAL},
    {304029, "Interlude", "", "", "", "", "", "checkForMission,disableNext", 5, "FTE_ROZ_Build_Ship_Begin,FTE_VUR_Build_Ship_Begin,FTE_SOV_Build_Ship_Begin", false, NEUTRAL},
    {305030, "Trade Routes Intro", "FTE.Palladium", "FTE_013", "", "", "", "highlightUI|HardCurrency", 5, "", false, NEUTRAL},
    {305031, "Ship Intro", "FTE.ShipBuildIntro", "FTE_014", ENGINEERING, "CodeString.Controls.Shipyard/Open", TO_SHIPYARD, "", 0, "", false, NEUTRAL},
    {305032, "Ship Intro 2", "FTE.HullIntro", "FTE_015", SHIPYARD, "", "", "", 0, "", false, NEUTRAL},
    {305033, "Weapon Slot", "FTE.WeaponSlot", "FTE_016", SHIPYARD, "", "", "selectShipSlot|Weapon", 0, "", false, NEUTRAL},
    {305034, "Weapon Slot Select", "", "", CONSTRUCTION, FIRST_ROW, FROM_BELOW, "hideDialogue", 0, "", false, NEUTRAL},
    {305035, "Defense Slot", "FTE.DefenseSlot", "FTE_017", SHIPYARD, "", "", "selectShipSlot|Defense", 0, "", false, NEUTRAL},
    {305036, "Defense Slot 02", "", "", CONSTRUCTION, FIRST_ROW, FROM_BELOW, "hideDialogue", 0, "", false, NEUTRAL},
    {305037, "Power Capacity", "FTE.PowerCapacity", "FTE_018", "", "", "", "", 0, "", false, NEUTRAL},
    {305038, "Ship Build", "FTE.ShipBuild", "FTE_019", "", "", "", "", 0, "", false, NEUTRAL},
    {305039, "Ship Build Click", "", "", SHIPYARD, "Order", FROM_LEFT, "hideDialogue", 0, "", true, NEUTRAL},
    {305040, "Subtask", "", "", "", "", "", "closeView|com.ui.modal.shipyard.ShipyardView,checkForMission,disableNext", 0, "FTE_ROZ_Build_Ship,FTE_VUR_Build_Ship,FTE_SOV_Build_Ship", false, SMILE},
    {306041, "Subtask", "FTE.Palladium2", "FTE_020", "", "", "", "", 5, "", false, SMILE},
    {306042, "Shipyard Accelerate 01", "FTE.DashboardIntro", "FTE_021", ENGINEERING, "CodeString.Controls.Shipyard/Tab", FROM_BELOW, "", 0, "", false, NEUTRAL},
    {306042, "Shipyard Accelerate 02", "FTE.DashboardIntro2", "FTE_022", ENGINEERING, "CodeString.Controls.Shipyard/Job", FROM_LEFT, "", 0, "", false, NEUTRAL},
    // No anchor: if the ship is finished before it is sped up, there is nothing left to click.
    {306044, "Shipyard Accelerate 03", "", "", STORE, FIRST_ROW, FROM_LEFT, "ignoreStoreOffset", 0, "", false, NEUTRAL},
    {306045, "Subtask", "", "", "", "", "", "closeView|com.ui.modal.store.StoreView,checkForMission,disableNext", 0, "FTE_ROZ_Repair_Fleet_Begin,FTE_VUR_Repair_Fleet_Begin,FTE_SOV_Repair_Fleet_Begin", false, NEUTRAL},
    {307046, "Ship Complete", "FTE.Pelgo", "FTE_023", "", "", "", "", 5, "", true, SURPRISED},
    {307047, "Fleet Tab", "FTE.Messing", "FTE_024", ENGINEERING, "CodeString.Controls.Fleets/Open", TO_FLEETS, "", 0, "", false, SERIOUS},
    {307048, "Repair Fleet", "FTE.FleetIntro", "FTE_025", DOCK, "Order", FROM_LEFT, "", 0, "", true, NEUTRAL},
    {307049, "Subtask", "", "", "", "", "", "checkForMission,disableNext", 0, "FTE_ROZ_Repair_Fleet,FTE_VUR_Repair_Fleet,FTE_SOV_Repair_Fleet", false, NEUTRAL},
    {308050, "Click speed up", "FTE.FleetIntro", "", DOCK, "SpeedUp", FROM_BELOW, "", 5, "", false, NEUTRAL},
    {308051, "Repair Fleet 2", "FTE.InstantReminder", "FTE_026", STORE, FIRST_ROW, FROM_LEFT, "ignoreStoreOffset", 0, "", false, SMILE},
    {308052, "Repair Fleet 2", "", "", "", "31,135,225,35", "584,150,90", "checkForMission,disableNext", 0, "FTE_ROZ_Update_Fleet,FTE_VUR_Update_Fleet,FTE_SOV_Update_Fleet", false, NEUTRAL},
    {309053, "Repair Fleet 2", "FTE.ProgressPanel", "FTE_027", ENGINEERING, "CodeString.Controls.Fleets/Open", TO_FLEETS, "closeView|com.ui.modal.store.StoreView", 5, "", true, NEUTRAL},
    {309054, "Fleet slots", "FTE.LaunchFleet", "FTE_028", DOCK, "FreePlace", FROM_LEFT, "", 0, "", true, SMILE},
    {309055, "Fleet slots 02", "", "", SHIP_SELECTION, FIRST_ROW, FROM_LEFT, "", 0, "", true, SMILE},
    {309056, "Switch to Sector View", "", "", "", "", "", "checkForMission,disableNext", 0, "FTE_ROZ_Launch_Fleet,FTE_VUR_Launch_Fleet,FTE_SOV_Launch_Fleet", false, NEUTRAL},
    {310057, "Launch Fleet", "", "VO_FTE_Main_010_Tiger", DOCK, "Launch", FROM_LEFT, "hideDialogue", 5, "", true, SMILE},
    {310058, "Switch to Sector View", "", "", "", "", "", "hideDialogue,hideOverlay,progressOnStateChange", 0, "", true, NEUTRAL},
    {411060, "Repair Fleet 2", "", "", "", "", "", "checkForMission,disableNext", 0, "FTE_ROZ_Reward,FTE_VUR_Reward,FTE_SOV_Reward", false, NEUTRAL},
    {411060, "Transgate Intro 2", "FTE.FleetButton", "FTE_029", COMMAND, "Fleet", FROM_LEFT, "forceMissionComplete,disableNext", 10, "", true, NEUTRAL},
    {411061, "AI Intro", "FTE.Reward", "FTE_030", "", "", "", "enableHUD", 0, "", true, SERIOUS},
    {411062, "Switch to Sector View", "", "", "", "", "", "checkForMission,disableNext", 0, "ROZ_Ch1_M1,VUR_Ch1_M1,SOV_Ch1_M1,ROZ_Ch0_M1,VUR_Ch0_M1,SOV_Ch0_M1,ROZ_Test_Mission,VUR_Test_Mission,SOV_Test_Mission", false, NEUTRAL},
    {411063, "Combat Initiated", "FTE.GoodLuck", "FTE_031", BRIDGE, "Mission", FROM_RIGHT, "disableNext", 5, "", true, SMILE},
    {411064, "END", "", "", "", "", "", "forceNextStep", 20, "", false, NEUTRAL},
};
// clang-format on

// Finds a step by its name or text. The build fails if there is none.
consteval int numberOf(std::string_view step) {
    // Compares whole texts, so "FTE.DashboardIntro" stops at step 43 and doesn't match
    // "FTE.DashboardIntro2" in step 44. No check for the end is needed: reading behind STEPS isn't
    // allowed in a constant expression, and this is what makes the build fail for an unknown text.
    int number = 0;
    while (STEPS[number].name != step && STEPS[number].dialogue != step) ++number;
    // The position in STEPS, not the id: "FTE.DashboardIntro2" gives 44, although the id of that
    // step is 306042.
    return number;
}

}  // namespace

// This step and the next are found by name, as they have no text. All these numbers are fixed
// while compiling, so the initializers of other globals can read them in any order. Here the
// result is 8.
const int TutorialStep::FIRST_ORDER = numberOf("Combat Movement 3");
const int TutorialStep::BATTLE = numberOf("Combat Active");
// The step is found by its text, 15, so its name may change freely, but a new text key has to be
// entered here too.
const int TutorialStep::RECALL = numberOf("FTE.Recall");
// This is step 22, which highlights HardCurrency. The text "FTE.Palladium" belongs to a later
// step, 31, which highlights the same thing.
const int TutorialStep::PALLADIUM = numberOf("FTE.RewardIntro");
const int TutorialStep::SHIPYARD = numberOf("FTE.ShipBuildIntro");
// Steps 43 and 44 share an id, so only their different texts keep this constant and JOB apart.
const int TutorialStep::TRAYS = numberOf("FTE.DashboardIntro");
const int TutorialStep::JOB = numberOf("FTE.DashboardIntro2");
// Gives 61, the second of the two steps with the id 411060. The first has no text and waits for
// missions.
const int TutorialStep::FLEETS_OUT = numberOf("FTE.FleetButton");
const int TutorialStep::REWARD = numberOf("FTE.Reward");
// Gives 64, the last step but one. Behind it comes only "END", which moves on by itself with
// forceNextStep.
const int TutorialStep::FAREWELL = numberOf("FTE.GoodLuck");

// Builds a new list at each call, so a caller that needs the steps often should keep the result.
Value::List tutorialSteps() {
    Value::List steps;
    // The order must stay that of STEPS, as the numbers in TutorialStep count its rows.
    for (const Step& step : STEPS) {
        // A std::string, because the path below is put together with +, which two plain character
        // pointers don't support.
        std::string voice = step.voice;
        // "FTE_002" becomes "sounds/vo/fte/FTE_002.mp3". A step without voice gets an empty "voID"
        // instead of a path without a file name. The id is stored as text, the delay and the mood
        // as numbers.
        steps.push_back(Value::Map{
            {"name", step.name},
            {"platform", "Browser"},
            {"dialogString", step.dialogue},
            {"voID", voice.empty() ? "" : "sounds/vo/fte/" + voice + ".mp3"},
            {"uiID", step.screen},
            {"cutoutCoordinates", step.cutout},
            {"arrowCoordinates", step.arrow},
            {"trigger", step.triggers},
            {"timeDelay", step.delay},
            {"missionName", step.missions},
            {"anchor", step.anchor},
            {"mood", int(step.mood)},
            {"stepId", std::to_string(step.id)},
        });
    }
    // Record 9, for example, is "Combat Active", the step that TutorialStep::BATTLE stands for.
    return steps;
}
