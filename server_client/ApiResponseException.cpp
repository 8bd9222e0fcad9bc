/*
 * Turns a refused request's status and body into an exception, using whatever fields the body has.
 * The public constructor parses the body once and delegates, because the base class needs the
 * message before any member is set.
 */
#include "server_client/ApiResponseException.h"

#include <fmt/format.h>

#include "platform/system/Http.h"

namespace ombrik {
namespace {

Json ParseAnswer(std::string_view body) {
    try {
        return Json::Parse(body);
    } catch (const JsonError&) {
        return {};  // the refusal may come from a proxy, which doesn't use the server's format
    }
}

// An absent, empty or non-text message falls back to the status, so status 502 gives "HTTP 502"
// and its name.
std::string MessageOf(const Json& answer, int httpStatusCode) {
    const Json* message = answer.Find("message");
    if (message && message->IsString() && !message->AsString().empty()) return message->AsString();
    return fmt::format("HTTP {} {}", httpStatusCode, HttpStatusName(httpStatusCode));
}

}  // namespace

ApiResponseException::ApiResponseException(int httpStatusCode, std::string_view body)
    : ApiResponseException(ParseAnswer(body), httpStatusCode) {}

ApiResponseException::ApiResponseException(const Json& answer, int httpStatusCode)
    : Error(MessageOf(answer, httpStatusCode)), HttpStatusCode(httpStatusCode) {
    // Code 5 becomes NOT_FOUND. Without an integer code the member stays OK, which then doesn't
    // mean success.
    if (const Json* code = answer.Find("code"); code && code->GetKind() == Json::Kind::Integer) {
        GrpcStatusCode = static_cast<ombrik::GrpcStatusCode>(code->AsInteger());
    }
    if (const Json* error = answer.Find("error")) {
        if (error->IsObject())
            ExtraData = error->AsObject();
        else if (error->IsString())
            ExtraData.emplace_back("error", *error);
    }
}

}  // namespace ombrik
