#pragma once

#include <string_view>

#include "platform/core/Error.h"
#include "platform/data/Enumeration.h"
#include "platform/data/Json.h"

namespace ombrik {

DESCRIBED_ENUM(GrpcStatusCode, OK, CANCELLED, UNKNOWN, INVALID_ARGUMENT, DEADLINE_EXCEEDED, NOT_FOUND,
               ALREADY_EXISTS, PERMISSION_DENIED, RESOURCE_EXHAUSTED, FAILED_PRECONDITION, ABORTED,
               OUT_OF_RANGE, UNIMPLEMENTED, INTERNAL, UNAVAILABLE, DATA_LOSS, UNAUTHENTICATED)

// The game server has answered a request with a refusal. Whatever else may go wrong with one, such as a lost
// connection, is an error of another class.
class ApiResponseException : public Error {
public:
    // Takes message and codes from the body of the answer, as far as it has them. Without a message it names the status.
    ApiResponseException(int httpStatusCode, std::string_view body);

    int HttpStatusCode;
    ombrik::GrpcStatusCode GrpcStatusCode = ombrik::GrpcStatusCode::OK;
    Json::Members ExtraData;  // what the answer says about the error beyond its message

private:
    ApiResponseException(const Json& answer, int httpStatusCode);
};

}  // namespace ombrik
