/*
 * Registers font files with Fontconfig and finds the family that Pango must be asked for when a
 * text names a font. Both ways of adding fonts end in addFile, which fills `families`; fontFamily
 * reads that map and adds the system's fonts to it as they are asked for. A font map and a text
 * context are made on first use and shared from then on.
 */
#include "platform/Fonts.h"

#include <fontconfig/fontconfig.h>
#include <pango/pangocairo.h>
#include <pango/pangofc-fontmap.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <functional>
#include <map>
#include <string_view>
#include <utility>
#include <vector>

#include "base/Error.h"
#include "base/Log.h"
#include "platform/GlyphFace.h"

namespace {

const Logger theLog("Fonts");
// Used only as long as no font has been added.
const char* const USUAL_STAND_IN = "Roboto Condensed";

// The value holds the name that the font file gives itself, which may differ from the key.
std::map<std::string, FontFamily> families;  // by the name that texts use
std::string standIn;

PangoFontMap* fontMap() {
    static PangoFontMap* const map = [] {
        PangoFontMap* made = pango_cairo_font_map_new_for_font_type(CAIRO_FONT_TYPE_FT);
        // At 72 dots per inch, a point is as large as a unit, so font sizes need no conversion.
        pango_cairo_font_map_set_resolution(PANGO_CAIRO_FONT_MAP(made), 72);
        return made;
    }();
    return map;
}

// Files added under the same name share an entry, in which the last file's own family name stays.
// Throws before anything is registered if the file can't be read as a font.
void addFile(const std::string& name, const std::string& path) {
    int count = 0;
    const auto* file = reinterpret_cast<const FcChar8*>(path.c_str());
    FcPattern* pattern = FcFreeTypeQuery(file, 0, nullptr, &count);
    FcChar8* family = nullptr;
    if (!pattern || FcPatternGetString(pattern, FC_FAMILY, 0, &family) != FcResultMatch) {
        if (pattern) FcPatternDestroy(pattern);
        throw Error(1502, name + " is no font");
    }
    // Copied, because the string belongs to the pattern, which is destroyed below.
    std::string own = reinterpret_cast<const char*>(family);
    int weight = FC_WEIGHT_REGULAR;
    FcPatternGetInteger(pattern, FC_WEIGHT, 0, &weight);
    bool bold = weight >= FC_WEIGHT_BOLD;
    FcPatternDestroy(pattern);
    FcConfigAppFontAddFile(FcConfigGetCurrent(), file);
    // Makes Pango drop what it has looked up so far; otherwise it could go on without the new
    // font.
    pango_fc_font_map_config_changed(PANGO_FC_FONT_MAP(fontMap()));
    auto known = families.find(name);
    // The family is bold only while all its files are: a bold file followed by a regular one gives
    // false, and later bold files don't change that.
    families[name] = {own, bold && (known == families.end() || known->second.bold)};
    if (standIn.empty()) standIn = own;
}

}  // namespace

void Fonts::add(const std::string& family, std::span<const unsigned char> file) {
    // A restarted client adds the same fonts again. Skip them: each copy would stay open until the program ends.
    static std::map<std::string, std::size_t> added;  // the last file's hash, by family
    const std::string_view bytes(reinterpret_cast<const char*>(file.data()), file.size());
    const std::size_t hash = std::hash<std::string_view>()(bytes);
    if (auto known = added.find(family); known != added.end() && known->second == hash) return;

    // Pango reads fonts by path, as long as the program runs. A file in memory has a path, but needs no place on the
    // disk.
    int memory = memfd_create("font", MFD_CLOEXEC);
    // write() may take only a part of the bytes, so it is repeated for the rest. If there is no
    // memory file, the path below ends in -1 and addFile throws.
    for (std::size_t done = 0; memory >= 0 && done < file.size();) {
        ssize_t written = write(memory, file.data() + done, file.size() - done);
        if (written <= 0) break;
        done += std::size_t(written);
    }
    try {
        // On success the descriptor stays open, since the path leads through it. It is closed only
        // if the font was refused.
        addFile(family, "/proc/self/fd/" + std::to_string(memory));
    } catch (...) {
        close(memory);
        throw;
    }
    // Set only after success, so that a file that failed is tried again.
    added[family] = hash;
}

void Fonts::addFolder(const std::string& path) {
    std::error_code none;
    std::vector<std::filesystem::path> files;
    // With the error code, a folder that can't be opened counts as empty instead of throwing.
    for (const auto& entry : std::filesystem::directory_iterator(path, none)) files.push_back(entry.path());
    std::ranges::sort(files);
    for (const auto& file : files) {
        try {
            std::string name = file.stem();
            // Without a "-", rfind gives npos and the whole stem is the name.
            addFile(name.substr(0, name.rfind('-')), file);
        } catch (const Error& error) {
            theLog.warn("{}", error.what());
        }
    }
}

FontFamily fontFamily(const std::string& name) {
    auto found = families.find(name);
    if (found != families.end()) return found->second;

    const auto* wanted = reinterpret_cast<const FcChar8*>(name.c_str());
    FcPattern* pattern = FcPatternBuild(nullptr, FC_FAMILY, FcTypeString, wanted, nullptr);
    FcConfigSubstitute(nullptr, pattern, FcMatchPattern);
    FcDefaultSubstitute(pattern);
    FcResult result = FcResultNoMatch;
    // Fontconfig returns the nearest font even if the family doesn't exist. So the names of the
    // match, of which a font can have several, are compared with the wanted one.
    FcPattern* match = FcFontMatch(nullptr, pattern, &result);
    FcChar8* family = nullptr;
    bool there = false;
    for (int i = 0; match && FcPatternGetString(match, FC_FAMILY, i, &family) == FcResultMatch; ++i)
        there |= FcStrCmpIgnoreCase(family, wanted) == 0;
    if (match) FcPatternDestroy(match);
    FcPatternDestroy(pattern);
    static bool told = false;
    // `match` is already destroyed and only tested for null here.
    if (!match && !std::exchange(told, true)) theLog.error("There is no font: no text can be shown");
    if (there) return families[name] = {name};
    return {standIn.empty() ? USUAL_STAND_IN : standIn};
}

PangoContext* textContext() {
    static PangoContext* const context = [] {
        PangoContext* made = pango_font_map_create_context(fontMap());
        // Without hinting: it would make widths depend on the scale at which a text is drawn.
        cairo_font_options_t* options = cairo_font_options_create();
        cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
        cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_NONE);
        pango_cairo_context_set_font_options(made, options);
        cairo_font_options_destroy(options);
        // Keeps fractions in glyph positions; rounding them would make the distances between
        // letters uneven.
        pango_context_set_round_glyph_positions(made, FALSE);
        pango_context_set_base_dir(made, PANGO_DIRECTION_LTR);
        return made;
    }();
    return context;
}
