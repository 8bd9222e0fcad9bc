/*
 * Switches the object first, then calls the subclass's hook, then raises the event, so listeners
 * find the subclass prepared.
 */
#include "framework/screens/Screen.h"

#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(Screen, Open, Close)

void Screen::Open() {
    Owner()->SetActive(true);
    OnOpen();
    Opened.Raise();
}

void Screen::Close() {
    Owner()->SetActive(false);
    OnClose();
    Closed.Raise();
}

}  // namespace ombrik
