/*
 * Builds the lists of offers, campaigns and shop sections under their headers. Each header's Init
 * shows the total and connects the switch; the entries then go through Add, which initializes and
 * keeps them. Campaigns and sections are all created at once, offers a page at a time. There the
 * pager drives the work: it changes CurrentPageIndex, and its Show calls DisplayPage, which
 * destroys the old page and builds the new one.
 */
#include "liveops/debugger/SubHeaders.h"

#include <fmt/format.h>

#include <algorithm>

#include "liveops/offers/Campaign.h"
#include "liveops/offers/FeatureSet.h"
#include "liveops/offers/Spin.h"
#include "liveops/shop/GameShop.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/Toggle.h"

namespace ombrik::Tesker {

DESCRIBE(SubHeader, _templates, _subHeaderCountText, _subHeaderArrowTR, _toggleBtn)
DESCRIBE(OffersSubHeader, _featuresPerPage, _paginationDebuggerPrefab)
DESCRIBE(CampaignSubHeader)
DESCRIBE(ShopSubheader, _shopProductDebugPrefab)
DESCRIBE(TeskerLivePaginationDebugger, _nextPageBtn, _previousPageBtn, _counter)

void SubHeader::Init(std::size_t count) {
    _subHeaderCountText->SetText(std::to_string(count));
    _toggleBtn->ValueChanged.Add(this, &SubHeader::OnValueChanged);
}

void SubHeader::OnValueChanged(bool isOpen) {
    TurnArrow(_subHeaderArrowTR, isOpen);
    // Reaches only the entries that exist now. With offers that is the current page, and a page
    // built later doesn't take over the state of this switch.
    for (const auto& entry : LiveDebugUis) entry->TitleLine()->Toggle(isOpen);
}

void SubHeader::Add(std::unique_ptr<TeskerLiveDebugUI> entry) {
    entry->Init();
    LiveDebugUis.push_back(std::move(entry));
}

void OffersSubHeader::Init(std::vector<std::shared_ptr<IFeature>> features, Ref<SceneObject> content) {
    // The count must be read before features is moved from.
    SubHeader::Init(features.size());
    _features = std::move(features);
    _content = content;
    _paginationDebugger = Instantiate(_paginationDebuggerPrefab, content);
    // The pager's Init already displays the first page, and DisplayPage reads _features, _content
    // and _paginationDebugger, so all three must be set before this call.
    _paginationDebugger->Init(this);
}

void OffersSubHeader::DisplayPage() {
    ClearCurrentPage();
    // With 50 per page and 120 features, page index 2 starts at 100, and the loop ends at 120
    // rather than 150.
    const int first = _featuresPerPage * _paginationDebugger->CurrentPageIndex;
    for (int i = first; i < std::min(first + _featuresPerPage, FeatureCount()); ++i) {
        const auto& feature = _features[i];
        if (std::dynamic_pointer_cast<NPO>(feature))
            Add(std::make_unique<NpoOffersDebugUI>(_templates, _content, feature));
        else if (std::dynamic_pointer_cast<Spin>(feature))
            Add(std::make_unique<WheelOfferDebugUI>(_templates, _content, feature));
        else
            Add(std::make_unique<OffersDebugUI>(_templates, _content, feature));
    }
    // The pager was put into the content before these entries, so it is moved behind them to stay
    // at the end.
    _paginationDebugger->Owner()->SetAsLastSibling();
}

void OffersSubHeader::ClearCurrentPage() {
    for (const auto& entry : LiveDebugUis) entry->Destroy();
    LiveDebugUis.clear();
}

void CampaignSubHeader::Init(const std::vector<std::shared_ptr<Campaign>>& campaigns,
                             const Ref<SceneObject>& content) {
    SubHeader::Init(campaigns.size());
    for (const auto& campaign : campaigns)
        Add(std::make_unique<CampaignDebugUI>(_templates, content, campaign));
}

void ShopSubheader::Init(const Shop::GameShop& shop, const Ref<SceneObject>& content) {
    SubHeader::Init(shop.Sections.size());
    for (const auto& section : shop.Sections)
        Add(std::make_unique<ShopDebugUI>(_templates, content, section, _shopProductDebugPrefab));
}

void TeskerLivePaginationDebugger::Init(Ref<OffersSubHeader> subheader) {
    _subheader = subheader;
    _nextPageBtn->Clicked.Add(this, &TeskerLivePaginationDebugger::NextPage);
    _previousPageBtn->Clicked.Add(this, &TeskerLivePaginationDebugger::PreviousPage);
    Show();
    // The first page is displayed even when the pager itself is hidden: 50 features fit on one
    // page of 50, while 51 bring the pager up.
    Owner()->SetActive(_subheader->FeatureCount() > _subheader->FeaturesPerPage());
}

void TeskerLivePaginationDebugger::NextPage() {
    // Stops on the last page: with 120 features, 50 per page and index 2, 50 * 3 = 150 reaches
    // past the end.
    if (_subheader->FeaturesPerPage() * (CurrentPageIndex + 1) >= _subheader->FeatureCount()) return;
    ++CurrentPageIndex;
    Show();
}

void TeskerLivePaginationDebugger::PreviousPage() {
    if (CurrentPageIndex == 0) return;
    --CurrentPageIndex;
    Show();
}

void TeskerLivePaginationDebugger::Show() {
    const int perPage = _subheader->FeaturesPerPage();
    // Rounds up: (120 + 49) / 50 gives 3 pages. perPage must be above zero.
    const int pages = (_subheader->FeatureCount() + perPage - 1) / perPage;
    _subheader->DisplayPage();
    _counter->SetText(fmt::format("{}/{}", CurrentPageIndex + 1, pages));
}

}  // namespace ombrik::Tesker
