/*
 * Splits a link at '?', '&' and '=' and fills a DeepLink from the parts it knows.
 */
#include "persistence/spare/DeepLinkHelper.h"

#include "platform/data/Split.h"

namespace ombrik {

bool DeepLinkHelper::TryParseUrl(std::string_view link, DeepLink& result) {
    const auto pieces = Split(link, '?');
    if (pieces.size() < 2) return false;
    for (const std::string& part : Split(pieces[1], '&')) {
        const auto sides = Split(part, '=');
        if (sides.size() < 2) return false;
        if (part.starts_with("key")) result.VerificationKey = sides[1];
        if (part.starts_with("environment"))
            result.Environment = EnumFromName<NakamaEnvironmentType>(sides[1], true);
        if (part.starts_with("variant")) result.Variant = sides[1];
    }
    // The result isn't cleared at the start, so a key or environment that the caller had already
    // set counts as found.
    return !result.VerificationKey.empty() && result.Environment;
}

}  // namespace ombrik
