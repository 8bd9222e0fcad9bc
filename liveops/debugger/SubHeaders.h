/*
 * Declares the list headers and the pager for offers. The base header owns its entries and
 * switches them together, while the derived ones decide which entries to make from their data.
 * OffersSubHeader and the pager refer to each other: the pager asks for the counts and orders a
 * page, and the header reads the page index back from it.
 */
#pragma once

#include <memory>
#include <vector>

#include "liveops/debugger/DebugEntries.h"

namespace ombrik::Tesker {

namespace Shop {
class GameShop;
}
class TeskerLivePaginationDebugger;

// The header of a list of entries: their number, and a switch that opens or closes all of them.
class SubHeader : public Component {
    DESCRIBED_CLASS(SubHeader, Component)

public:
    void OnValueChanged(bool isOpen);

    std::vector<std::unique_ptr<TeskerLiveDebugUI>> LiveDebugUis;

protected:
    // Protected because each derived class offers an Init with its own data, which calls this one
    // first.
    void Init(std::size_t count);
    void Add(std::unique_ptr<TeskerLiveDebugUI> entry);

    RowTemplates _templates;

private:
    Ref<Text> _subHeaderCountText;
    Ref<SceneObject> _subHeaderArrowTR;
    Ref<Toggle> _toggleBtn;
};

// Page by page: there may be a thousand offers.
class OffersSubHeader : public SubHeader {
    DESCRIBED_CLASS(OffersSubHeader, SubHeader)

public:
    void Init(std::vector<std::shared_ptr<IFeature>> features, Ref<SceneObject> content);
    void DisplayPage();
    int FeaturesPerPage() const { return _featuresPerPage; }
    // An int, so that the page arithmetic with _featuresPerPage and CurrentPageIndex mixes no
    // signed and unsigned values.
    int FeatureCount() const { return static_cast<int>(_features.size()); }

private:
    void ClearCurrentPage();

    int _featuresPerPage = 50;
    Ref<TeskerLivePaginationDebugger> _paginationDebuggerPrefab;
    // The whole list is kept whichever page is shown, since each page is built anew from it.
    std::vector<std::shared_ptr<IFeature>> _features;
    Ref<SceneObject> _content;
    Ref<TeskerLivePaginationDebugger> _paginationDebugger;
};

class CampaignSubHeader : public SubHeader {
    DESCRIBED_CLASS(CampaignSubHeader, SubHeader)

public:
    void Init(const std::vector<std::shared_ptr<Campaign>>& campaigns, const Ref<SceneObject>& content);
};

class ShopSubheader : public SubHeader {
    DESCRIBED_CLASS(ShopSubheader, SubHeader)

public:
    void Init(const Shop::GameShop& shop, const Ref<SceneObject>& content);

private:
    Ref<ShopProductDebug> _shopProductDebugPrefab;
};

class TeskerLivePaginationDebugger : public Component {
    DESCRIBED_CLASS(TeskerLivePaginationDebugger, Component)

public:
    void Init(Ref<OffersSubHeader> subheader);
    void NextPage();
    void PreviousPage();

    // Counts from zero, while the counter shows it plus one. NextPage and PreviousPage keep it
    // within the existing pages.
    int CurrentPageIndex = 0;

private:
    void Show();

    Ref<Button> _nextPageBtn, _previousPageBtn;
    Ref<Text> _counter;
    Ref<OffersSubHeader> _subheader;
};

}  // namespace ombrik::Tesker
