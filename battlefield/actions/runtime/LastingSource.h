#pragma once

#include "battlefield/actions/runtime/ActionReferences.h"

namespace ombrik {

// The unit behind an action that may outlive it, such as a projectile. Once the unit is gone, the values that
// it had when the action was made are used.
class LastingSource {
public:
    explicit LastingSource(const ActionReferences& references)
        : _source(references.Source),
          _isAlly(_source && _source->IsAlly()),
          _power(_source ? _source->Power() : 0) {}

    bool IsAlly() const { return _source ? _source->IsAlly() : _isAlly; }
    double Power() const { return _source ? _source->Power() : _power; }

private:
    Ref<IActionSource> _source;
    bool _isAlly;
    double _power;
};

}  // namespace ombrik
