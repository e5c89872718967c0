#include <fontconfig/fontconfig.h>

#include <fstream>
#include <iterator>
#include <stdexcept>
#include <string>

#include "base/LibraryFile.h"
#include "pack/core/Pack.h"
#include "pack/fonts/FontFile.h"
#include "pack/kit/Heading.h"

namespace {

// Finds an installed font by its PostScript name: family and style may fit several files. Returns the file's bytes.
std::string installed(const std::string& name) {
    FcPattern* wanted = FcPatternCreate();
    FcPatternAddString(wanted, FC_POSTSCRIPT_NAME, reinterpret_cast<const FcChar8*>(name.c_str()));
    FcObjectSet* fields = FcObjectSetBuild(FC_FILE, nullptr);
    FcFontSet* found = FcFontList(nullptr, wanted, fields);
    FcChar8* path = nullptr;
    std::string bytes;
    if (found->nfont > 0 && FcPatternGetString(found->fonts[0], FC_FILE, 0, &path) == FcResultMatch) {
        std::ifstream file(reinterpret_cast<const char*>(path), std::ios::binary);
        bytes.assign(std::istreambuf_iterator<char>(file), {});
    }
    FcFontSetDestroy(found);
    FcObjectSetDestroy(fields);
    FcPatternDestroy(wanted);
    if (bytes.empty()) throw std::runtime_error("The font " + name + " is not installed");
    return bytes;
}

// The headings' typeface gets a family name of its own: under its usual name, fontconfig might choose another installed
// weight.
std::string heading(bool bold) {
    return renamedFont(installed(bold ? Heading::BOLD : Heading::PLAIN), "Castovar Heading", bold,
                       {Heading::SCALE, Heading::ASCENT, Heading::DESCENT});
}

std::string library() {
    LibraryWriter writer;
    auto add = [&](const char* name, const std::string& face) {
        writer.addFont(name, {reinterpret_cast<const std::uint8_t*>(face.data()), face.size()});
    };
    add("Agency", heading(false));
    add("AgencyBold", heading(true));
    add("OpenSansRegular", installed("OpenSans"));
    add("OpenSansBold", installed("OpenSans-Bold"));
    // The client no longer reads the next two entries, a picture of letters and its index: names over ships were once
    // drawn with them, and are ordinary text now. So one pixel is enough.
    std::string dot = Image(1, 1).png();
    writer.addPicture("OpenSansBoldSpriteSheet",
                      {1, 1, {reinterpret_cast<const std::uint8_t*>(dot.data()), dot.size()}});
    writer.addText("OpenSansBoldXML", "<font><info face=\"Open Sans\" size=\"14\" bold=\"1\"/></font>");
    std::vector<std::uint8_t> file = writer.file();
    return {file.begin(), file.end()};
}

}  // namespace

void addFonts(Pack& pack) {
    pack.group("fonts", "fonts kit LibraryFile");
    pack.file("ui/Fonts.library", library);
    // The same fonts for texts shown before the library is loaded, each under the name that the texts use.
    pack.file("fonts/Agency FB.otf", [] { return heading(false); });
    pack.file("fonts/Agency FB-Bold.otf", [] { return heading(true); });
    pack.file("fonts/Open Sans.ttf", [] { return installed("OpenSans"); });
    pack.file("fonts/Open Sans-Bold.ttf", [] { return installed("OpenSans-Bold"); });
    pack.file("fonts/Open Sans-Italic.ttf", [] { return installed("OpenSans-Italic"); });
    pack.file("fonts/Open Sans-BoldItalic.ttf", [] { return installed("OpenSans-BoldItalic"); });
}
