#include "server_client/ApiResponseException.h"

namespace ombrik {
namespace {

Json ParseAnswer(std::string_view body) {
    try {
        return Json::Parse(body);
    } catch (const JsonError&) {
        return {};  // the refusal may come from a proxy, which doesn't use the server's format
    }
}

std::string MessageOf(const Json& answer) {
    const Json* message = answer.Find("message");
    return message && message->IsString() ? message->AsString() : "";
}

}  // namespace

ApiResponseException::ApiResponseException(int httpStatusCode, std::string_view body)
    : ApiResponseException(ParseAnswer(body), httpStatusCode) {}

ApiResponseException::ApiResponseException(const Json& answer, int httpStatusCode)
    : Error(MessageOf(answer)), HttpStatusCode(httpStatusCode) {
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
