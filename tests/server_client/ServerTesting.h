#pragma once

#include <chrono>
#include <optional>

#include "platform/scene/Engine.h"
#include "platform/system/MainThread.h"
#include "server_client/NakamaHttpClient.h"
#include "server_client/local/LocalGameServer.h"

namespace ombrik {

// Steps frames until the task is done, and returns its result. Fails after some minutes.
template <class T>
T Await(const Task<T>& task) {
    for (int frame = 0; !task.IsDone(); ++frame) {
        if (frame == 100'000) throw InvalidOperationError("The task doesn't end.");
        MainThread::WaitForPending(std::chrono::milliseconds(1));
        Engine::Step(0.02);
    }
    return task.Result();
}

// The code with which the server refuses the request, or OK. Raises all other errors.
template <class T>
GrpcStatusCode RefusalOf(const Task<T>& task) {
    try {
        Await(task);
        return GrpcStatusCode::OK;
    } catch (const ApiResponseException& refusal) {
        return refusal.GrpcStatusCode;
    }
}

}  // namespace ombrik
