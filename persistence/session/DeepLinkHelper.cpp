/*
 * Reads the verification key, the environment and the variant from the query part of a link.
 */
#include "persistence/session/DeepLinkHelper.h"

#include <boost/algorithm/string.hpp>
#include <vector>

namespace ombrik {

namespace {

std::vector<std::string> Split(std::string_view text, char separator) {
    std::vector<std::string> parts;
    boost::split(parts, text, [=](char letter) { return letter == separator; });
    return parts;
}

}  // namespace

bool DeepLinkHelper::TryParseUrl(std::string_view link, DeepLink& result) {
    const auto pieces = Split(link, '?');
    if (pieces.size() < 2) return false;
    for (const std::string& part : Split(pieces[1], '&')) {
        const auto sides = Split(part, '=');
        // A part without "=" makes the whole link invalid, and so does the empty part that a
        // trailing "&" leaves.
        if (sides.size() < 2) return false;
        if (part.starts_with("key")) result.VerificationKey = sides[1];
        if (part.starts_with("environment"))
            result.Environment = EnumFromName<NakamaEnvironmentType>(sides[1], true);
        if (part.starts_with("variant")) result.Variant = sides[1];
    }
    // The variant is optional. Members that were set above stay set in result even if the answer
    // is false.
    return !result.VerificationKey.empty() && result.Environment;
}

}  // namespace ombrik
