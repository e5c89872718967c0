/*
 * Turns fixed texts into finished spoken sounds: the computer's reports in several languages, the
 * portraits' lines and the lessons. The two public functions merely list file names with a
 * function for each; nothing is synthesized until that function is called. Every path ends in
 * say(), which takes a Character, combines the spoken copies, applies the effects and sets the
 * loudness, and report() also hands it a chime to play first. The listed functions refer to
 * elements of lists that live until the program ends, so those lists must stay static or global.
 */
#include "pack/sound/Voices.h"

#include <cmath>
#include <map>

#include "pack/sound/Space.h"
#include "pack/sound/Speech.h"
#include "pack/sound/Synth.h"
#include "pack/texts/Texts.h"

namespace sound {

namespace {

// A speaker, and the effects on the voice.
struct Character {
    // The characters below are written as brace lists filled in by position, so a field inserted
    // in the middle would shift their values. Fields left out at the end keep the defaults given
    // here.
    Speaker speaker;
    // Has no effect while shadow is 0.
    int shadowPitch = 20;  // a copy of the voice at another pitch, which makes it sound artificial
    double shadow = 0;     // strength of that copy
    // Share of a whispered copy, from 0 to 1. The normal voice is reduced by the same share.
    double whisper = 0;
    // Doubled, it is the gain before the overdrive, so 0.7 means 1.4. A value of 0 would silence
    // the voice.
    double warmth = 0.7;  // slight overdrive
    // Must stay below 1, or the echoes of the comb filter would never die away.
    double metal = 0;     // strength of a comb filter, which sounds like a narrow pipe
    // Gain of the reverb that is added to the dry sound.
    double space = 0.12;
    Room room{0.7, 5000, 0.006};
};

Signal whispered(const Speaker& speaker, const std::string& text) {
    Speaker breath = speaker;
    // Replaces the variant and keeps the language: "en-us+klatt3" becomes "en-us+whisper". A voice
    // without a plus sign is kept whole, as substr then runs to the end.
    breath.voice = speaker.voice.substr(0, speaker.voice.find('+')) + "+whisper";
    return speak(breath, text);
}

// A comb filter: adds the voice again after a few milliseconds, with feedback.
Signal piped(const Signal& voice, double strength) {
    constexpr int DELAY = 243;
    Signal out = voice;
    // Going forwards matters: out[i - DELAY] already contains its own echo, which makes the
    // feedback. With a strength of 0.12, the echoes have 0.12, 0.0144 and so on. A voice shorter
    // than the delay stays as it is.
    for (std::size_t i = DELAY; i < out.size(); ++i) out[i] += out[i - DELAY] * float(strength);
    return out;
}

// Speaks the text and applies the character's effects; `before` is a sound that leads in. The
// copies are mixed in first, so that they go through the same pipe, overdrive and filters as the
// voice and blend with it.
Stereo say(const Character& who, const std::string& text, const Signal& before = {}) {
    Signal voice = speak(who.speaker, text);
    if (who.shadow > 0) {
        Speaker other = who.speaker;
        other.pitch = who.shadowPitch;
        voice = mixed({{1, voice}, {who.shadow, speak(other, text)}});
    }
    // With a whisper of 0.35, the voice gets 0.65 and the breath 0.56. The factor 1.6 raises the
    // whisper relative to its share.
    if (who.whisper > 0) voice = mixed({{1 - who.whisper, voice}, {who.whisper * 1.6, whispered(who.speaker, text)}});
    if (who.metal > 0) voice = piped(voice, who.metal);
    // The lows go before the overdrive, which would otherwise squeeze the voice in time with them,
    // and the second filter removes lows that the distortion itself creates.
    voice = filtered(driven(filtered(voice, Pass::HIGH, steady(120)), who.warmth * 2), Pass::HIGH, steady(150));
    // Boost the range that makes words clear, and add the highs that the speech library lacks.
    Signal clear = filtered(voice, Pass::BAND, steady(3200), 0.8);
    // Overdriving the upper range creates overtones above it: 4 kHz, for example, yields some 12
    // kHz. The last filter keeps mainly this new part, so that the distortion of the range below
    // is hardly heard.
    Signal air = filtered(driven(filtered(voice, Pass::HIGH, steady(3500)), 6), Pass::HIGH, steady(8000));
    voice = mixed({{0.8, voice}, {0.35, clear}, {0.05, air}});

    // All strokes of the chimes in report() begin within 0.27 s, so the words start over their
    // fading tail. Without a lead-in, a short silence is enough.
    double start = before.empty() ? 0.02 : 0.42;
    Stereo sound{late(start, voice)};
    // Has to come before the additions, since add() wraps whatever passes the end round to the
    // beginning, where a late echo would be heard before the first word.
    sound.lengthen(who.room.seconds + 0.3);
    sound.add(before, 0, 0.35);
    // The lead-in is already part of the sound here, so it gets the same room as the voice.
    sound.add(reverb(sound, who.room), 0, who.space);
    // Brings the sound to a loudness of -17: one measured at -23 is raised by 6 dB, about twice
    // the amplitude. Peaks are rounded off by amplify, so the final value can be a little lower.
    amplify(sound, -17 - loudness(sound));
    // Comes after the amplification, because the threshold is an absolute level and should mean
    // the same for soft and loud voices.
    sound.trim(0.002);
    return sound;
}

// ---- Reports of the ship's computer.

struct Alert {
    // Becomes the end of the output's name, after "VO_Alert_".
    std::string file;
    // Selects the chime in report().
    enum { NEWS, WARNING, HONOUR } kind;
    // Needs an entry for each language for which voices() lists reports, as report() looks it up
    // with at(), which throws if it is missing.
    std::map<std::string, std::string> words;  // by language tag
};

const std::vector<Alert>& alerts() {
    // Static, because the functions returned by voices() keep references to single alerts.
    static const std::vector<Alert> all = {
        {"001_Research_Complete",
         Alert::NEWS,
         {{"en", "Research complete."},
          {"de", "Forschung abgeschlossen."},
          {"fr", "Recherche terminée."},
          {"es", "Investigación terminada."},
          {"it", "Ricerca completata."}}},
        {"002_Ship_Construction_Complete",
         Alert::NEWS,
         {{"en", "Ship construction complete."},
          {"de", "Schiff fertiggestellt."},
          {"fr", "Vaisseau terminé."},
          {"es", "Nave terminada."},
          {"it", "Nave completata."}}},
        {"003_Construction_Complete",
         Alert::NEWS,
         {{"en", "Construction complete."},
          {"de", "Bau abgeschlossen."},
          {"fr", "Construction terminée."},
          {"es", "Construcción terminada."},
          {"it", "Costruzione completata."}}},
        {"004_Upgrade_Complete",
         Alert::NEWS,
         {{"en", "Upgrade complete."},
          {"de", "Ausbau abgeschlossen."},
          {"fr", "Amélioration terminée."},
          {"es", "Mejora terminada."},
          {"it", "Potenziamento completato."}}},
        {"005_Trade_Contract_Complete",
         Alert::NEWS,
         {{"en", "Trade contract complete."},
          {"de", "Handelsvertrag erfüllt."},
          {"fr", "Contrat commercial rempli."},
          {"es", "Contrato comercial cumplido."},
          {"it", "Contratto commerciale concluso."}}},
        {"006_Base_Under_Attack",
         Alert::WARNING,
         {{"en", "Warning. Base under attack."},
          {"de", "Warnung. Basis wird angegriffen."},
          {"fr", "Alerte. Base attaquée."},
          {"es", "Alerta. Base atacada."},
          {"it", "Allarme. Base sotto attacco."}}},
        {"007_Trade_Route_Attack",
         Alert::WARNING,
         {{"en", "Warning. Trade route under attack."},
          {"de", "Warnung. Handelsroute wird angegriffen."},
          {"fr", "Alerte. Route commerciale attaquée."},
          {"es", "Alerta. Ruta comercial atacada."},
          {"it", "Allarme. Rotta commerciale sotto attacco."}}},
        {"008_New_Trade_Contact_Available",
         Alert::NEWS,
         {{"en", "New trade contract available."},
          {"de", "Neuer Handelsvertrag verfügbar."},
          {"fr", "Nouveau contrat commercial disponible."},
          {"es", "Nuevo contrato comercial disponible."},
          {"it", "Nuovo contratto commerciale disponibile."}}},
        {"009_Fleet_Under_Attack",
         Alert::WARNING,
         {{"en", "Warning. Fleet under attack."},
          {"de", "Warnung. Flotte wird angegriffen."},
          {"fr", "Alerte. Flotte attaquée."},
          {"es", "Alerta. Flota atacada."},
          {"it", "Allarme. Flotta sotto attacco."}}},
        {"010_New_Training_Video",
         Alert::NEWS,
         {{"en", "New training video available."},
          {"de", "Neues Lehrvideo verfügbar."},
          {"fr", "Nouvelle vidéo de formation disponible."},
          {"es", "Nuevo vídeo de formación disponible."},
          {"it", "Nuovo video di addestramento disponibile."}}},
        {"011_Fleet_Repaired",
         Alert::NEWS,
         {{"en", "Fleet repaired."},
          {"de", "Flotte repariert."},
          {"fr", "Flotte réparée."},
          {"es", "Flota reparada."},
          {"it", "Flotta riparata."}}},
        {"012_New_Trade_Route_Available",
         Alert::NEWS,
         {{"en", "New trade route available."},
          {"de", "Neue Handelsroute verfügbar."},
          {"fr", "Nouvelle route commerciale disponible."},
          {"es", "Nueva ruta comercial disponible."},
          {"it", "Nuova rotta commerciale disponibile."}}},
        {"013_New_Research_Available",
         Alert::NEWS,
         {{"en", "New research available."},
          {"de", "Neue Forschung verfügbar."},
          {"fr", "Nouvelle recherche disponible."},
          {"es", "Nueva investigación disponible."},
          {"it", "Nuova ricerca disponibile."}}},
        {"014_Incoming_Message",
         Alert::NEWS,
         {{"en", "Incoming message."},
          {"de", "Eingehende Nachricht."},
          {"fr", "Message entrant."},
          {"es", "Mensaje entrante."},
          {"it", "Messaggio in arrivo."}}},
        {"015_Buff_Expired",
         Alert::NEWS,
         {{"en", "Boost ended."},
          {"de", "Schub beendet."},
          {"fr", "Bonus terminé."},
          {"es", "Refuerzo terminado."},
          {"it", "Bonus terminato."}}},
        {"016_Transaction_Complete",
         Alert::NEWS,
         {{"en", "Transaction complete."},
          {"de", "Vorgang abgeschlossen."},
          {"fr", "Transaction terminée."},
          {"es", "Transacción terminada."},
          {"it", "Transazione completata."}}},
        {"017_Fleet_Docked",
         Alert::NEWS,
         {{"en", "Fleet docked."},
          {"de", "Flotte angedockt."},
          {"fr", "Flotte à quai."},
          {"es", "Flota atracada."},
          {"it", "Flotta attraccata."}}},
        {"018_Level_Up_Combo",
         Alert::HONOUR,
         {{"en", "Congratulations, Captain. New level reached."},
          {"de", "Glückwunsch, Captain. Neue Stufe erreicht."},
          {"fr", "Félicitations, capitaine. Nouveau niveau atteint."},
          {"es", "Felicidades, capitán. Nuevo nivel alcanzado."},
          {"it", "Congratulazioni, capitano. Nuovo livello raggiunto."}}},
    };
    return all;
}

Stereo report(const Alert& alert, const std::string& language) {
    // Maps a language tag to the name of the voice. A new language needs an entry here as well as
    // words in each alert, or at() throws when the report is spoken.
    static const std::map<std::string, std::string> tongues = {
        {"en", "en-us"}, {"de", "de"}, {"fr", "fr"}, {"es", "es"}, {"it", "it"}};
    // In order: pitch 58, little melody and a speed of 158, then a deeper shadow at pitch 35 with
    // strength 0.12, no whisper, normal warmth, and 0.08 each for metal and space.
    Character computer{{tongues.at(language) + "+klatt3", 58, 30, 158}, 35, 0.12, 0, 0.7, 0.08, 0.08};
    // The chime tells the kind of report before the words do: two rising notes for news, two notes
    // alternating twice for a warning, and four rising notes for an honour.
    Signal call = alert.kind == Alert::NEWS      ? chime({784, 1174.7}, 0.1, 0.5)
                  : alert.kind == Alert::WARNING ? chime({622.3, 466.2, 622.3, 466.2}, 0.09, 0.35)
                                                 : chime({587.3, 740, 880, 1174.7}, 0.08, 0.9);
    return say(computer, alert.words.at(language), call);
}

// ---- Zido's lessons. The first one is FTE_001.mp3, and so on. The training's steps name these files, so a new lesson
// comes last, wherever its step stands.

const std::vector<std::string> LESSONS = {
    "CombatIntro", "CombatInitiated", "CombatSelection", "FiringRange",     "CombatEnd",     "LootingRewards",
    "Recall",      "EnterBase",       "Greeting",        "RewardIntro",     "ShipyardIntro", "ShipyardInstant",
    "Palladium",   "ShipBuildIntro",  "HullIntro",       "WeaponSlot",      "DefenseSlot",   "PowerCapacity",
    "ShipBuild",   "Palladium2",      "DashboardIntro",  "DashboardIntro2", "Pelgo",         "Messing",
    "FleetIntro",  "InstantReminder", "ProgressPanel",   "LaunchFleet",     "FleetButton",   "Reward",
    "GoodLuck"};

const std::string& textOf(const std::string& key) {
    // The texts are loaded once, on the first call, and stay in memory, so the returned reference
    // remains valid. Lessons are spoken in English whatever other languages the reports have.
    static const Texts texts = translations("en");
    return texts.at(key);
}

// A high pitch and a wide melody make the voice lively. Everything after the speaker keeps its
// default, so there is neither shadow, whisper nor metal.
const Character ZIDO{{"en-us+klatt2", 78, 65, 168}};

// ---- What a character says on the selection screen when the player clicks on the portrait.

struct Race {
    // Also part of the file names, as in "races/Terran_1", so changing it renames the output.
    std::string name;
    Character voice;
    std::string first;
    std::string second;
};

const std::vector<Race>& races() {
    // Shared by the characters with a long echo and copied into their entries when the list is
    // first built. The others keep the default room.
    const Room hall{2.6, 4200, 0.03};
    // Where the shadow's strength is 0, as for Veil, the pitch in front of it is unused and just
    // holds the place for the values that follow.
    static const std::vector<Race> all = {
        {"Terran",
         {{"en-us+m3", 45, 50, 165}},
         "We have a plan. We also have a second one.",
         "Good choice, Captain. The forms are on your desk."},
        {"Oberan",
         {{"en-gb-x-rp+klatt", 42, 40, 150}},
         "Forty generations on stations. I never missed the weather.",
         "At home in the dark. Shall we?"},
        {"Thanerian",
         {{"en-us+klatt6", 15, 30, 140}},
         "Under the ice, you learn to wait.",
         "We speak seldom. We forget nothing."},
        {"Malus",
         {{"en-gb-x-rp+klatt2", 28, 30, 138}, 5, 0.4, 0, 0.8, 0, 0.3, hall},
         "The house has counted what you owe.",
         "We judge slowly, and we judge once."},
        {"Veil",
         {{"en-us+klatt3", 75, 30, 145}, 30, 0, 0.35, 0.6, 0, 0.3, hall},
         "A ship is only another mask.",
         "You will not hear us arrive."},
        {"Sototh",
         {{"en-us+f5", 35, 35, 138}, 18, 0.2, 0, 0.6, 0, 0.25, hall},
         "The river remembers every ship.",
         "The dead advise patience."},
        {"AresMagna",
         {{"en-us+klatt4", 10, 60, 160}, 0, 0.25, 0, 1.6},
         "Ha! Big ship, big guns, big supper!",
         "Hammer first. Talk later."},
        {"Lacerta",
         {{"en-us+klatt5", 68, 70, 178}, 20, 0, 0.15},
         "Nice cargo. Whose was it?",
         "Cool blood, quick hands, fair price."},
        {"Regula",
         {{"en-gb-x-rp+klatt", 60, 30, 172}, 20, 0, 0, 1.1, 0.12},
         "Step, shot, step! In line, Captain!",
         "The line holds. It has always held."},
    };
    return all;
}

}  // namespace

// Lists the reports of every language first, then two single lines of the lessons' speaker and two
// lines per race.
std::vector<Line> voices() {
    std::vector<Line> all;
    for (const Language& language : LANGUAGES) {
        for (const Alert& alert : alerts()) {
            // The alert is captured by reference, as it lives in the static list, while the tag
            // gets a capture of its own, so that the function doesn't depend on the loop's
            // variable.
            all.push_back({language.folder + "/alerts/VO_Alert_" + alert.file,
                           [&alert, tag = language.tag] { return report(alert, tag); }});
        }
    }
    all.push_back(
        {"fte/VO_FTE_Combat_003_Click_To_Move", [] {
             return say(ZIDO, "Click anywhere in space, and our ships will go there. Click an enemy, and they attack.");
         }});
    all.push_back({"fte/VO_FTE_Main_010_Tiger", [] { return say(ZIDO, "Go get them, tiger!"); }});
    for (const Race& race : races()) {
        // The suffix _1 or _2 tells which of the two texts is spoken, so swapping the texts of a
        // race swaps the contents of its files.
        all.push_back({"races/" + race.name + "_1", [&race] { return say(race.voice, race.first); }});
        all.push_back({"races/" + race.name + "_2", [&race] { return say(race.voice, race.second); }});
    }
    return all;
}

std::vector<Line> lessons() {
    std::vector<Line> all;
    for (std::size_t i = 0; i < LESSONS.size(); ++i) {
        std::string number = std::to_string(i + 1);
        // Pads to three digits: "1" gets two zeros and becomes "001". This works for up to 999
        // lessons.
        number.insert(0, 3 - number.size(), '0');
        // The number comes from the position in the list and the text from the name: the ninth
        // entry, "Greeting", is written to fte/FTE_009 and reads the text "FTE.Greeting". The text
        // is looked up when the lesson is spoken, not when it is listed.
        all.push_back({"fte/FTE_" + number, [&lesson = LESSONS[i]] { return say(ZIDO, textOf("FTE." + lesson)); }});
    }
    return all;
}

}  // namespace sound
