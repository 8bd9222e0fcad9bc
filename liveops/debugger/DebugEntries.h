/*
 * Declares the entries that make up the debugger's lists: a base class that creates the title line
 * and the rows, and derived classes that decide what the rows say. An entry stores its templates
 * and root object when constructed, but creates nothing in the scene until Init. From then on it
 * records the rows it creates, so that Destroy can remove them. An overriding Init has to call the
 * base version before it adds rows.
 */
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "liveops/debugger/DebuggerRows.h"

namespace ombrik::Tesker {

class Campaign;
class ICondition;
class IFeature;
class TimeConditions;
namespace Shop {
struct ShopSections;
}

// The templates of an entry's rows.
struct RowTemplates {
    DESCRIBED_RECORD(RowTemplates)
    Ref<Label> LabelPrefab;
    Ref<DebuggerKeyValuePair> KeyValuePair;
    Ref<DebuggerKeyInputPair> KeyInputPair;
    Ref<DebuggerKeyButtonPair> KeyButtonPair;
    Ref<DebuggerLabelAndDivider> LabelAndDivider;
};

// Builds one entry of a list: a title line, and rows that belong to it.
class TeskerLiveDebugUI {
public:
    TeskerLiveDebugUI(RowTemplates templates, Ref<SceneObject> root)
        : _templates(templates), RootObject(root) {}
    // Doesn't call Destroy, so an owner that wants the scene objects gone has to call that before
    // it drops the entry.
    virtual ~TeskerLiveDebugUI() = default;
    virtual void Init();
    void Destroy();  // destroys its objects

    // Not set until Init has run.
    Ref<Label> TitleLine() const { return _label; }

protected:
    void CreateValuePair(const std::string& key, const std::string& value);
    void CreateInputPair(const std::string& key, const std::string& value,
                         std::function<void(const std::string&)> onEdit);
    void CreateButtonPair(const std::string& key, const std::string& buttonTitle,
                          std::function<void()> onClick);
    void CreateLabelAndDivider(const std::string& key);
    void AddRow(const Ref<SceneObject>& row);

    const RowTemplates _templates;
    const Ref<SceneObject> RootObject;
    Ref<Label> _label;
    // Holds the rows only. The title line is kept in _label, and Destroy removes it after them.
    std::vector<Ref<SceneObject>> _pairs;
};

class OffersDebugUI : public TeskerLiveDebugUI {
public:
    OffersDebugUI(RowTemplates templates, Ref<SceneObject> root, std::shared_ptr<IFeature> feature)
        : TeskerLiveDebugUI(templates, root), _feature(std::move(feature)) {}
    void Init() override;

protected:
    // Protected, because derived entries cast it to the type whose extra rows they show.
    std::shared_ptr<IFeature> _feature;

private:
    // Init calls this only with a feature present and after the base Init, since the rows need
    // both the feature and the title line.
    void PopulateValues();
    void AddCheck(const std::shared_ptr<ICondition>& condition);
    // Adds rows that change the live condition.
    void AddTimeRows(const std::shared_ptr<TimeConditions>& time);
};

class NpoOffersDebugUI : public OffersDebugUI {
public:
    using OffersDebugUI::OffersDebugUI;
    void Init() override;
};

class WheelOfferDebugUI : public OffersDebugUI {
public:
    using OffersDebugUI::OffersDebugUI;
    void Init() override;
};

class CampaignDebugUI : public TeskerLiveDebugUI {
public:
    CampaignDebugUI(RowTemplates templates, Ref<SceneObject> root, std::shared_ptr<Campaign> campaign)
        : TeskerLiveDebugUI(templates, root), _campaign(std::move(campaign)) {}
    void Init() override;

private:
    void PopulateValues();

    std::shared_ptr<Campaign> _campaign;
    // Owns the nested entries, which PopulateValues creates from the campaign's cached features.
    std::vector<std::unique_ptr<OffersDebugUI>> _cachedOffers;
};

class ShopDebugUI : public TeskerLiveDebugUI {
public:
    // Keeps a reference to the section, not a copy, so the section has to live until Init has
    // returned.
    ShopDebugUI(RowTemplates templates, Ref<SceneObject> root, const Shop::ShopSections& section,
                Ref<ShopProductDebug> productTemplate)
        : TeskerLiveDebugUI(templates, root), _section(section), _shopProductDebugPrefab(productTemplate) {}
    void Init() override;

private:
    const Shop::ShopSections& _section;  // only for Init
    Ref<ShopProductDebug> _shopProductDebugPrefab;
};

}  // namespace ombrik::Tesker
