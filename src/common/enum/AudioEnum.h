/*
 * Lists the paths of effects, music and spoken lines as constants, and derives the kind of a sound
 * from its path. typeOf() looks for "sfx" and "music" in the text, so the folder decides how a
 * listed path is classified, not the name of its constant or the group it stands in. Paths are
 * plain strings that the compiler doesn't check against files: a changed letter shows only when
 * the sound is loaded.
 */
#pragma once
#include <string_view>

// Paths of the sound files. The loader replaces LOCALIZATION_VO_SEGMENT by the folder of the spoken language.
struct AudioEnum {
    enum Type : int { TYPE_MUSIC = 0, TYPE_SFX = 1, TYPE_VOICEOVER = 2 };
    // Accepts paths put together at run time, too. "sounds/sfx/AFX_UI_Wrong.mp3" gives TYPE_SFX
    // and "sounds/music/MUSIC_STG_Defeat_V001A.mp3" gives TYPE_MUSIC. A path with neither word,
    // even an unknown or empty one, counts as TYPE_VOICEOVER; there is no error value.
    static Type typeOf(std::string_view path) {
        // This test comes first, so a path with both words, such as "sfx/music_box.mp3", is an
        // effect. Effects in a folder without "sfx" in its name would turn into music or speech.
        if (path.find("sfx") != path.npos) return TYPE_SFX;
        // The search respects case: it is the folder "music" that matches, not "MUSIC" in the file
        // name.
        return path.find("music") != path.npos ? TYPE_MUSIC : TYPE_VOICEOVER;
    }

    // Effects.
    static constexpr const char* AFX_PULSE_LASER = "sounds/sfx/AFX_Ship_Weapon_Beam_Pulse_V001A.mp3";
    static constexpr const char* AFX_DISINTEGRATION_RAY = "sounds/sfx/AFX_Ship_Weapon_Beam_Disintergration_V001A.mp3";
    static constexpr const char* AFX_GRAVITON_BEAM = "sounds/sfx/AFX_Ship_Weapon_Beam_Graviton_V001A.mp3";
    // The word after "Weapon" sorts these files: Beam, Project, Guided, Spinal, Drone, Arc or
    // Defense. typeOf() makes no difference between them.
    static constexpr const char* AFX_PARTICLE_BLASTER = "sounds/sfx/AFX_Ship_Weapon_Project_Particle_V001A.mp3";
    static constexpr const char* AFX_STRIKE_CANNON = "sounds/sfx/AFX_Ship_Weapon_Project_Strike_V001A.mp3";
    static constexpr const char* AFX_RAILGUN = "sounds/sfx/AFX_Ship_Weapon_Project_Railgun_V001A.mp3";
    static constexpr const char* AFX_PLASMA_MISSILE = "sounds/sfx/AFX_Ship_Weapon_Guided_Plasma_V001A.mp3";
    static constexpr const char* AFX_ANTIMATTER_TORPEDO = "sounds/sfx/AFX_Ship_Weapon_Guided_Antimatter_V001A.mp3";
    static constexpr const char* AFX_GRAVITON_BOMB = "sounds/sfx/AFX_Ship_Weapon_Guided_Gbomb_V001A.mp3";
    static constexpr const char* AFX_MISSILE_BATTERY = "sounds/sfx/AFX_Ship_Weapon_Spinal_Guided_Missile_V001A.mp3";
    // Charging has a path of its own, apart from AFX_FUSION_BEAMER. Nothing here links the two, so
    // code that wants both must name both.
    static constexpr const char* AFX_FUSION_BEAMER_CHARGE =
        "sounds/sfx/AFX_Ship_Weapon_Spinal_Beam_Fusion_Charge_V001A.mp3";
    static constexpr const char* AFX_FUSION_BEAMER = "sounds/sfx/AFX_Ship_Weapon_Spinal_Beam_Fusion_V001A.mp3";
    // Three paths share the stem "GPNode"; "_Charge" and "_AOE" tell two of them from the plain
    // one.
    static constexpr const char* AFX_GRAVITON_PULSE_NODE_CHARGE =
        "sounds/sfx/AFX_Ship_Weapon_Spinal_Projectile_GPNode_Charge_V001A.mp3";
    static constexpr const char* AFX_GRAVITON_PULSE_NODE =
        "sounds/sfx/AFX_Ship_Weapon_Spinal_Projectile_GPNode_V001A.mp3";
    static constexpr const char* AFX_GRAVITON_PULSE_NODE_AOE =
        "sounds/sfx/AFX_Ship_Weapon_Spinal_Projectile_GPNode_AOE_V001A.mp3";
    // The space before "_V001A" is part of the path; without it, the text names another file.
    static constexpr const char* AFX_ASSAULT_SQUADRON = "sounds/sfx/AFX_Ship_Weapon_Drone_Assault _V001A.mp3";
    static constexpr const char* AFX_BOMBARDIER_WING = "sounds/sfx/AFX_Ship_Weapon_Drone_Bombardier_V001A.mp3";
    static constexpr const char* AFX_DRONE_BAY = "sounds/sfx/AFX_Ship_Weapon_Drone_Bay_V001A.mp3";
    static constexpr const char* AFX_DRONE_WEAPON = "sounds/sfx/AFX_Ship_Weapon_Drone_Beam_V001A.mp3";
    static constexpr const char* AFX_PHOTON_BURSTER = "sounds/sfx/AFX_Ship_Weapon_Arc_Photon_V001A.mp3";
    static constexpr const char* AFX_DISINTEGRATOR_ARC = "sounds/sfx/AFX_Ship_Weapon_Arc_Disintergrator_V001A.mp3";
    static constexpr const char* AFX_KINETIC_PULSER = "sounds/sfx/AFX_Ship_Weapon_Arc_Kinetic_V001A.mp3";
    static constexpr const char* AFX_DEFLECTOR_SCREEN = "sounds/sfx/AFX_Ship_Weapon_Defense_Deflector_V001A.mp3";
    static constexpr const char* AFX_ANTIMISSILE_SYSTEM = "sounds/sfx/AFX_Ship_Weapon_Defense_Anti-Missile_V001A.mp3";
    static constexpr const char* AFX_DISTORTION_WEB = "sounds/sfx/AFX_Ship_Weapon_Defense_Distortion_V001A.mp3";
    static constexpr const char* AFX_SHIELDS_UP = "sounds/sfx/AFX_Ship_Misc_ShieldsUp_V001A.mp3";
    static constexpr const char* AFX_SHIELDS_DOWN = "sounds/sfx/AFX_Ship_Misc_ShieldsDown_V001A.mp3";
    // The size in an engine's path goes with its kind: Small for ion, Medium for impulse, Large
    // for fusion. The thruster is Small as well, so the size alone doesn't identify an engine.
    static constexpr const char* AFX_ENGINE_ION = "sounds/sfx/AFX_Engine_Small_Ion_V001A.mp3";
    static constexpr const char* AFX_ENGINE_HEAVY_ION = "sounds/sfx/AFX_Engine_Small_HeavyIon_V001A.mp3";
    static constexpr const char* AFX_ENGINE_IMPULSE = "sounds/sfx/AFX_Engine_Medium_Impulse_V001A.mp3";
    static constexpr const char* AFX_ENGINE_HEAVY_IMPULSE = "sounds/sfx/AFX_Engine_Medium_HeavyImpulse_V001A.mp3";
    static constexpr const char* AFX_ENGINE_FUSION = "sounds/sfx/AFX_Engine_Large_Fusion_V001A.mp3";
    static constexpr const char* AFX_ENGINE_HEAVY_FUSION = "sounds/sfx/AFX_Engine_Large_HeavyFusion_V001A.mp3";
    static constexpr const char* AFX_ENGINE_THRUSTER = "sounds/sfx/AFX_Engine_Small_Thruster_V001A.mp3";
    static constexpr const char* AFX_WEAPON_HIT = "sounds/sfx/AFX_Ship_Misc_MediumHit_V001A.mp3";
    static constexpr const char* AFX_AREA_OF_EFFECT = "sounds/sfx/AFX_Explosion_AOE_V001A.mp3";
    static constexpr const char* AFX_SHIELD_HIT_SHIP = "sounds/sfx/AFX_Ship_Misc_Shield_V001A.mp3";
    // Same path as AFX_SHIELD_HIT_SHIP, so a lookup by path can't tell the two apart. Compare such
    // constants as text, not with == on the pointers: whether equal literals share an address is
    // up to the compiler.
    static constexpr const char* AFX_SHIELD_HIT_BASE = "sounds/sfx/AFX_Ship_Misc_Shield_V001A.mp3";
    // BIG corresponds to "Large" in the file names, for ships and buildings alike, so a path can't
    // be derived from the constant's name.
    static constexpr const char* AFX_SHIP_EXPLOSION_SMALL = "sounds/sfx/AFX_Explosion_Ship_Small_V001A.mp3";
    static constexpr const char* AFX_SHIP_EXPLOSION_MEDIUM = "sounds/sfx/AFX_Explosion_Ship_Medium_V001A.mp3";
    static constexpr const char* AFX_SHIP_EXPLOSION_BIG = "sounds/sfx/AFX_Explosion_Ship_Large_V001A.mp3";
    static constexpr const char* AFX_BLD_EXPLOSION_SMALL = "sounds/sfx/AFX_Explosion_Building_Small_V001A.mp3";
    static constexpr const char* AFX_BLD_EXPLOSION_MEDIUM = "sounds/sfx/AFX_Explosion_Building_Medium_V001A.mp3";
    static constexpr const char* AFX_BLD_EXPLOSION_BIG = "sounds/sfx/AFX_Explosion_Building_Large_V001A.mp3";
    // This path and the next end in a small "v001A", AFX_BARRIER_HIT in a capital "V001A". Where
    // file names are case-sensitive, the spelling must be kept as it is.
    static constexpr const char* AFX_BARRIER_DOWN = "sounds/sfx/AFX_Base_Misc_Barrier_Down_v001A.mp3";
    static constexpr const char* AFX_BARRIER_UP = "sounds/sfx/AFX_Base_Misc_Barrier_Up_v001A.mp3";
    static constexpr const char* AFX_BARRIER_HIT = "sounds/sfx/AFX_Base_Misc_Barrier_Hit_V001A.mp3";
    static constexpr const char* AFX_BLD_CONSTRUCTION_START = "sounds/sfx/AFX_Base_Construction_Start_V001A.mp3";
    static constexpr const char* AFX_BLD_CONSTRUCTION_COMPLETE = "sounds/sfx/AFX_Base_Construction_Complete_V001A.mp3";
    // The numbers cross over: CLICK_1 names Mouse2 and CLICK_2 names Mouse1; only CLICK_3 has the
    // same number in both.
    static constexpr const char* AFX_MOUSE_DOWN_CLICK_1 = "sounds/sfx/AFX_UI_Mouse2_V001A.mp3";
    static constexpr const char* AFX_MOUSE_DOWN_CLICK_2 = "sounds/sfx/AFX_UI_Mouse1_V001A.mp3";
    static constexpr const char* AFX_MOUSE_DOWN_CLICK_3 = "sounds/sfx/AFX_UI_Mouse3_V001A.mp3";
    static constexpr const char* AFX_CONFIRMATION_MODAL = "sounds/sfx/AFX_UI_Confirm_V001A.mp3";
    static constexpr const char* AFX_UI_WINDOW_OPEN = "sounds/sfx/AFX_UI_Window_Open_V001A.mp3";
    static constexpr const char* AFX_UI_WINDOW_CLOSE = "sounds/sfx/AFX_UI_Window_Close_V001A.mp3";
    static constexpr const char* AFX_INCOMING_MESSAGE = "sounds/sfx/AFX_UI_Message_V001A.mp3";
    // Has no version at the end, like AFX_TRANSACTION_PALLADIUM_ADDED, so code can't rely on paths
    // ending in "_V001A.mp3".
    static constexpr const char* AFX_WRONG = "sounds/sfx/AFX_UI_Wrong.mp3";
    static constexpr const char* AFX_TRANSACTION_PALLADIUM_ADDED = "sounds/sfx/AFX_Transaction_Palladium_Added.mp3";
    static constexpr const char* AFX_STG_TRANSGATE_ACTIVATION = "sounds/sfx/AFX_Global_Transgate_V001A.mp3";
    // This and the next three constants hold one path. A change to one of them leaves the other
    // three on the old file.
    static constexpr const char* AFX_STG_AMBIENT_ZIRIRAZA_SPACE_SOUNDS = "sounds/sfx/AFX_Global_Ambient_V001A.mp3";
    static constexpr const char* AFX_STG_AMBIENT_VUR_SPACE_SOUNDS = "sounds/sfx/AFX_Global_Ambient_V001A.mp3";
    static constexpr const char* AFX_STG_AMBIENT_ZAVOVOVUDIV_SPACE_SOUNDS = "sounds/sfx/AFX_Global_Ambient_V001A.mp3";
    static constexpr const char* AFX_STG_AMBIENT_CASTOVAR_SPACE_SOUNDS = "sounds/sfx/AFX_Global_Ambient_V001A.mp3";
    static constexpr const char* AFX_GLOBAL_ALARM = "sounds/sfx/AFX_Global_Alarm_V001A.mp3";
    static constexpr const char* AFX_GLOBAL_CARGO_COLLECT = "sounds/sfx/AFX_Global_Cargo_Collection_V001A.mp3";

    // Effects that have no file.
    static constexpr const char* AFX_POINT_DEFENSE_CLUSTER = "";
    static constexpr const char* AFX_BOMBARDMENT_CANNON = "";
    static constexpr const char* AFX_MISSILE_POD = "";
    static constexpr const char* AFX_DRONE_SQUADRON = "";
    static constexpr const char* AFX_SENTINEL_MOUNT = "";
    static constexpr const char* AFX_STG_CONFIRMATION_MODAL = "";
    static constexpr const char* AFX_STG_INCOMING_MESSAGE = "";
    static constexpr const char* AFX_STG_ATTACK_WARNING_ALARM_2 = "";
    static constexpr const char* AFX_STG_EVADE = "";

    // Music.
    static constexpr const char* AFX_BG_MAIN_THEME = "sounds/music/MUSIC_BGM_Main_Theme_V001A.mp3";
    // This theme and the next three, like the main theme, have a counterpart among the AFX_CINE
    // constants, where the file name has CIN in place of BGM. The battle music has none.
    static constexpr const char* AFX_BG_ZIRIRAZA_THEME = "sounds/music/MUSIC_BGM_Ziriraza_Theme_V001A.mp3";
    static constexpr const char* AFX_BG_VUR_THEME = "sounds/music/MUSIC_BGM_VUR_Theme_V001A.mp3";
    static constexpr const char* AFX_BG_ZAVOVOVUDIV_THEME = "sounds/music/MUSIC_BGM_Zavovovudiv_Theme_V001A.mp3";
    static constexpr const char* AFX_BG_CASTOVAR_THEME = "sounds/music/MUSIC_BGM_Castovar_Theme_V001A.mp3";
    static constexpr const char* AFX_BG_BATTLE_MUSIC = "sounds/music/MUSIC_BGM_Combat_Music_V001A.mp3";
    // In the victory and defeat pieces, the version tells variants apart: AFX_STG_VICTORY_3 is
    // V003A. A higher number doesn't replace a lower one here, so each variant needs its own
    // constant.
    static constexpr const char* AFX_STG_VICTORY_1 = "sounds/music/MUSIC_STG_Victory_V001A.mp3";
    static constexpr const char* AFX_STG_VICTORY_2 = "sounds/music/MUSIC_STG_Victory_V002A.mp3";
    static constexpr const char* AFX_STG_VICTORY_3 = "sounds/music/MUSIC_STG_Victory_V003A.mp3";
    static constexpr const char* AFX_STG_VICTORY_4 = "sounds/music/MUSIC_STG_Victory_V004A.mp3";
    static constexpr const char* AFX_STG_DEFEAT_1 = "sounds/music/MUSIC_STG_Defeat_V001A.mp3";
    static constexpr const char* AFX_STG_DEFEAT_2 = "sounds/music/MUSIC_STG_Defeat_V002A.mp3";
    static constexpr const char* AFX_STG_DEFEAT_3 = "sounds/music/MUSIC_STG_Defeat_V003A.mp3";
    static constexpr const char* AFX_STG_DEFEAT_4 = "sounds/music/MUSIC_STG_Defeat_V004A.mp3";
    // Despite the prefix AFX, which the effects have as well, typeOf() gives TYPE_MUSIC here,
    // because the folder is "music".
    static constexpr const char* AFX_CINE_MAIN_THEME = "sounds/music/MUSIC_CIN_Main_Theme_V001A.mp3";
    static constexpr const char* AFX_CINE_ZIRIRAZA_THEME = "sounds/music/MUSIC_CIN_Ziriraza_Theme_V001A.mp3";
    static constexpr const char* AFX_CINE_VUR_THEME = "sounds/music/MUSIC_CIN_VUR_Theme_V001A.mp3";
    static constexpr const char* AFX_CINE_ZAVOVOVUDIV_THEME = "sounds/music/MUSIC_CIN_Zavovovudiv_Theme_V001A.mp3";
    static constexpr const char* AFX_CINE_CASTOVAR_THEME = "sounds/music/MUSIC_CIN_Castovar_Theme_V001A.mp3";

    // Spoken lines.
    static constexpr const char* VO_INFO_BASE_DIRECTORY = "sounds/vo/LOCALIZATION_VO_SEGMENT/info/";
    // Neither this nor VO_INFO_BASE_DIRECTORY is a whole path. The directory ends in a slash and
    // this begins with a dot, so a bare name goes between them: "intro" gives
    // "sounds/vo/LOCALIZATION_VO_SEGMENT/info/intro.mp3".
    static constexpr const char* VO_INFO_BASE_FORMAT = ".mp3";
    // The file names number the alerts from 001 to 018, in the order of the constants. The number
    // is plain text within the path, so moving a constant changes nothing, but a new number needs
    // a file of that name.
    static constexpr const char* VO_ALERT_RESEARCH_COMPLETE =
        "sounds/vo/LOCALIZATION_VO_SEGMENT/alerts/VO_Alert_001_Research_Complete.mp3";
    static constexpr const char* VO_ALERT_SHIP_COMPLETE =
        "sounds/vo/LOCALIZATION_VO_SEGMENT/alerts/VO_Alert_002_Ship_Construction_Complete.mp3";
    static constexpr const char* VO_ALERT_BUILDING_COMPLETE =
        "sounds/vo/LOCALIZATION_VO_SEGMENT/alerts/VO_Alert_003_Construction_Complete.mp3";
    static constexpr const char* VO_ALERT_UPGRADE_COMPLETE =
        "sounds/vo/LOCALIZATION_VO_SEGMENT/alerts/VO_Alert_004_Upgrade_Complete.mp3";
    static constexpr const char* VO_ALERT_TRADE_CONTRACT_COMPLETE =
        "sounds/vo/LOCALIZATION_VO_SEGMENT/alerts/VO_Alert_005_Trade_Contract_Complete.mp3";
    static constexpr const char* VO_ALERT_BASE_UNDER_ATTACK =
        "sounds/vo/LOCALIZATION_VO_SEGMENT/alerts/VO_Alert_006_Base_Under_Attack.mp3";
    static constexpr const char* VO_ALERT_TRADE_ROUTE_ATTACK =
        "sounds/vo/LOCALIZATION_VO_SEGMENT/alerts/VO_Alert_007_Trade_Route_Attack.mp3";
    static constexpr const char* VO_ALERT_CONTRACT_AVAILABLE =
        "sounds/vo/LOCALIZATION_VO_SEGMENT/alerts/VO_Alert_008_New_Trade_Contact_Available.mp3";
    static constexpr const char* VO_ALERT_FLEET_UNDER_ATTACK =
        "sounds/vo/LOCALIZATION_VO_SEGMENT/alerts/VO_Alert_009_Fleet_Under_Attack.mp3";
    static constexpr const char* VO_ALERT_NEW_TRAINING_VIDEO =
        "sounds/vo/LOCALIZATION_VO_SEGMENT/alerts/VO_Alert_010_New_Training_Video.mp3";
    static constexpr const char* VO_ALERT_FLEET_REPAIRED =
        "sounds/vo/LOCALIZATION_VO_SEGMENT/alerts/VO_Alert_011_Fleet_Repaired.mp3";
    static constexpr const char* VO_ALERT_NEW_TRADEROUTE =
        "sounds/vo/LOCALIZATION_VO_SEGMENT/alerts/VO_Alert_012_New_Trade_Route_Available.mp3";
    static constexpr const char* VO_ALERT_NEW_RESEARCH =
        "sounds/vo/LOCALIZATION_VO_SEGMENT/alerts/VO_Alert_013_New_Research_Available.mp3";
    // Differs from the effect AFX_INCOMING_MESSAGE in more than the prefix: typeOf() gives
    // TYPE_VOICEOVER for this one and TYPE_SFX for the other.
    static constexpr const char* VO_ALERT_INCOMING_MESSAGE =
        "sounds/vo/LOCALIZATION_VO_SEGMENT/alerts/VO_Alert_014_Incoming_Message.mp3";
    static constexpr const char* VO_ALERT_BUFF_EXPIRED =
        "sounds/vo/LOCALIZATION_VO_SEGMENT/alerts/VO_Alert_015_Buff_Expired.mp3";
    static constexpr const char* VO_ALERT_TRANSACTION_COMPLETE =
        "sounds/vo/LOCALIZATION_VO_SEGMENT/alerts/VO_Alert_016_Transaction_Complete.mp3";
    static constexpr const char* VO_ALERT_FLEET_DOCKED =
        "sounds/vo/LOCALIZATION_VO_SEGMENT/alerts/VO_Alert_017_Fleet_Docked.mp3";
    // Like the other alerts, contains neither "sfx" nor "music", which is what makes it
    // TYPE_VOICEOVER. A language folder with one of these words in its name would change the type
    // once it is filled in.
    static constexpr const char* VO_ALERT_LEVEL_UP =
        "sounds/vo/LOCALIZATION_VO_SEGMENT/alerts/VO_Alert_018_Level_Up_Combo.mp3";
};
