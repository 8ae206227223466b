// Numbers as each language writes them.
#include "base/numbers.h"
#include "base/text.h"
#include "rules/core/Loc.h"
#include "rules/stats/StatsLogic.h"

#include <cmath>

namespace StatsLogic {

namespace {

struct Unit {
    double size;
    const char* name;                                  // with the blank before it
};

struct Style {
    const char *locale, *point;
    Unit units[4];                                     // from the largest; East Asia counts in ten thousands
};

constexpr Style thousands(const char* locale, const char* point, const char* k, const char* m, const char* b, const char* t) {
    return {locale, point, {{1e12, t}, {1e9, b}, {1e6, m}, {1e3, k}}};
}

constexpr Style myriads(const char* locale, const char* w, const char* y, const char* z) {
    return {locale, ".", {{1e12, z}, {1e8, y}, {1e4, w}, {}}};
}

constexpr Style ENGLISH = thousands("en", ".", "K", "M", "B", "T");
constexpr Style STYLES[] = {
    ENGLISH,
    thousands("ru", ",", " тыс.", " млн", " млрд", " трлн"),
    thousands("de", ",", " Tsd.", " Mio.", " Mrd.", " Bio."),
    thousands("fr", ",", " k", " M", " Md", " Bn"),
    thousands("es", ",", " mil", " M", " mil M", " B"),
    thousands("pt", ",", " mil", " mi", " bi", " tri"),
    thousands("tr", ",", " B", " Mn", " Mr", " Tn"),
    myriads("zh", "万", "亿", "兆"),
    myriads("ja", "万", "億", "兆"),
    myriads("ko", "만", "억", "조"),
};

const Style& style_of(const Text& locale) {
    for (const Style& style : STYLES)
        if (locale == style.locale) return style;
    return ENGLISH;
}

Text locale_code() { return style_of(text::cut(Loc::locale(), 0, 2)).locale; }

Text trimmed(double v, const Style& style, int decimals) {
    return text::replace(text::trimmed(v, decimals), style_of(locale_code()).point, style.point);
}

Text size_text(double size, const Style& style, bool frac) {
    for (const Unit& unit : style.units) {
        if (!unit.name || size < unit.size) continue;
        double share = size / unit.size;
        return trimmed(share, style, share >= 100 ? 0 : 1) + unit.name;
    }
    bool shows_decimal = frac && size < 100 && std::abs(size - nearest(size)) > 0.049;
    return shows_decimal ? trimmed(size, style, 1) : text::number(nearest(size));
}

}


Text fmt(double v, const Text& locale, bool frac) {
    Text size = size_text(std::abs(v), style_of(locale.empty() ? locale_code() : locale), frac);
    return v < 0 && size != "0" ? "-" + size : size;
}

Text fmt_full(double v) {
    Text digits = text::fixed(nearest(std::abs(v)), 0);
    std::string grouped = v < 0 && digits != "0" ? "-" : "";
    for (size_t at = 0, count = digits.view().size(); at < count; ++at) {
        if (at > 0 && (count - at) % 3 == 0) grouped += ' ';
        grouped += digits.view()[at];
    }
    return grouped;
}

Text fmt_fixed(double v, int decimals) { return text::fixed(v, decimals); }

Text pct(double share) { return text::number(nearest(clamp(share, 0.0, 1.0) * 100)) + "%"; }

}
