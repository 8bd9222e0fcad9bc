/*
 * Lays out the banner buttons, moves the choice between them and tells listeners which banner is
 * chosen. Initialize stores the banners, builds the buttons and then refreshes the display, which
 * raises OnBannerSelected. Arrows and taps both end in Navigate, which either changes the index
 * or, in a ring, scrolls the row. DesiredButtonCount decides the mode anew at each call, so the
 * mode can change when a tutorial starts or ends. In a ring _currentIndex is the banner of the
 * left button, not of the chosen one in the middle.
 */
#include "collection/reveal/BannerNavigationBar.h"

#include <algorithm>

#include "collection/summon/BannerSO.h"
#include "common/config/FirstTimeExperience.h"
#include "framework/RemoteConfigService.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/SetShown.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "tutorial/TutorialHelpers.h"

namespace ombrik {

DESCRIBE(BannerButton, _iconImage, _backgroundImage, _backgroundGlowImage, _scaleRoot, _selectedRoot,
         _warning, _nameText)
DESCRIBE(BannerNavigationBar, _bannerButtonPrefab, _bannerButtonsRoot, _leftButton, _rightButton, _titleText,
         _buttonSpacing)

namespace {
constexpr const char* TWEEN_ID = "BannerNavigationBar";
}  // namespace

void BannerButton::Initialize(const Ref<BannerSO>& banner) {
    _banner = banner;
    _nameText->SetText(banner->GetLocalizedName());
    _iconImage->SetSprite(banner->ButtonArtwork);
    _backgroundImage->SetColor(banner->ButtonArtworkColor());
    _backgroundGlowImage->SetColor(banner->ButtonArtworkGlowColor());
    // Deselect returns early on a button that isn't selected. Setting the flag first makes it run,
    // so the mark goes off and the scale jumps to 0.8. This matters for the spare button too,
    // which is initialized again at each scroll.
    _isSelected = true;
    Deselect(true);
    _warning->SetActive(BannerUtility::ShouldShowNotifForBanner(*banner));
}

void BannerButton::Select() {
    // The exchange sets the flag and returns the old one, so a repeated call doesn't start the
    // tween again.
    if (std::exchange(_isSelected, true)) return;
    _selectedRoot->SetActive(true);
    ScaleTo(1, false);
}

void BannerButton::Deselect(bool instant) {
    if (!std::exchange(_isSelected, false)) return;
    _selectedRoot->SetActive(false);
    ScaleTo(0.8f, instant);
}

void BannerButton::ScaleTo(float scale, bool instant) const {
    // Ends a scaling that still runs, or it would pull the button towards its old size.
    Tween::KillAll(_scaleRoot);
    if (instant)
        _scaleRoot->SetLocalScale({scale, scale, scale});
    else
        Tween::Scale(_scaleRoot, scale, 0.25f);
}

void BannerButton::Update() {
    // Looks again once in 60 frames, as the mark may change while the bar is open. Before
    // Initialize there is no banner to ask about.
    if (_banner && Clock::FrameCount() % UpdateIntervalFrames == 0 && !NakamaManager::ReloadingGame())
        _warning->SetActive(BannerUtility::ShouldShowNotifForBanner(*_banner));
}

void BannerNavigationBar::OnCreated() {
    _leftButton->Clicked.Add([this] { Navigate(-1); });
    _rightButton->Clicked.Add([this] { Navigate(1); });
}

// New players see only one banner until a lesson has shown them the second.
int BannerNavigationBar::DesiredButtonCount() const {
    const bool isLearning = GetRemoteConfiguration<ABTestingFTUE>()->Activate &&
                            !TutorialHelpers::IsTutorialCompleted(TutorialId::SpecialSummon) &&
                            !TutorialHelpers::IsInTutorial(TutorialId::SpecialSummon);
    // Never more buttons than banners: a request for 3 with 2 banners gives 2, and so the mode
    // without a ring.
    return isLearning ? 1 : std::min(_requestedButtonCount, static_cast<int>(_banners.size()));
}

// The remainder of a negative number is negative in C++, hence the second step. With 5 banners, -1
// gives (-1 + 5) % 5 = 4, and 5 gives 0. There must be at least one banner, as the count is the
// divisor.
int BannerNavigationBar::Round(int index) const {
    const int count = static_cast<int>(_banners.size());
    return (index % count + count) % count;
}

void BannerNavigationBar::Initialize(const std::vector<Ref<BannerSO>>& banners) {
    _banners = banners;
    // Puts the last banner in front, so that the first one given lands in the middle. A, B, C, D
    // becomes D, A, B, C: the left button shows D and the chosen one is A.
    if (IsCarouselMode()) std::ranges::rotate(_banners, _banners.end() - 1);
    _currentIndex = 0;
    BuildButtons();
    RefreshDisplay();
}

void BannerNavigationBar::BuildButtons() {
    Discard(_bannerButtons);
    const int count = DesiredButtonCount();
    // Centres the row around 0. One button stands at 0, two at -0.5 and 0.5, three at -1, 0 and 1,
    // all times the spacing. With a spacing of 361 the outer two of three are at -361 and 361.
    const float start = IsSingleButtonMode() ? 0 : IsTwoButtonMode() ? -0.5f : -1;
    const auto add = [&](int banner, float place) {
        const auto button = _bannerButtons.emplace_back(Instantiate(_bannerButtonPrefab, _bannerButtonsRoot));
        button->Initialize(_banners[Round(banner)]);
        button->Owner()->SetLocalPosition({place * _buttonSpacing, 0, 0});
        button->Clicked.Add([this, button] { Choose(*button); });
    };
    for (int i = 0; i < count; ++i) add(i, start + static_cast<float>(i));
    if (IsCarouselMode()) {
        // Adds the spare as the last in the list, which Scroll and HideSpare rely on. Its banner
        // is only a filler, since Scroll gives it the right one before it moves in.
        add(0, static_cast<float>(count - 1));
        HideSpare();
    }
    for (const auto& arrow : {_leftButton, _rightButton}) arrow->Owner()->SetActive(count > 1);
}

void BannerNavigationBar::RefreshDisplay() {
    const int selected = SelectedButton();
    for (int i = 0; i < static_cast<int>(_bannerButtons.size()); ++i) {
        // Both calls do nothing on a button that is already in that state, so just the buttons
        // that change are animated.
        if (i == selected)
            _bannerButtons[i]->Select();
        else
            _bannerButtons[i]->Deselect(false);
    }
    // Must agree with SelectedButton: in a ring the middle button shows the banner after
    // _currentIndex. The event is raised at each refresh, even if the banner is the same as
    // before.
    const auto& banner = _banners[Round(IsSingleButtonMode() ? 0
                                        : IsTwoButtonMode()  ? _currentIndex
                                                             : _currentIndex + 1)];
    _titleText->SetText(banner->GetDescription());
    OnBannerSelected.Raise(banner);
}

// Before Initialize the amount is only stored. Later the buttons are built anew and start
// unselected, so RefreshDisplay has to run before one of them is marked.
void BannerNavigationBar::SetDesiredButtonAmount(int amount) {
    _requestedButtonCount = amount;
    if (!_banners.empty()) BuildButtons();
}

Ref<BannerButton> BannerNavigationBar::GetBannerButtonAtIndex(int index) const {
    if (_bannerButtons.empty()) return nullptr;
    // An index out of range gives the nearest end. In a ring the last entry is the hidden spare,
    // so with three visible buttons an index of 3 or more returns that one.
    return _bannerButtons[std::clamp(index, 0, static_cast<int>(_bannerButtons.size()) - 1)];
}

void BannerNavigationBar::Choose(const BannerButton& button) {
    // Compares addresses to find the place of the tapped button. Its side of the selected one
    // gives the direction, and a tap on the selected one does nothing.
    const auto place = std::ranges::find(_bannerButtons, &button, &Ref<BannerButton>::Get);
    const int steps = static_cast<int>(place - _bannerButtons.begin()) - SelectedButton();
    if (steps != 0) Navigate(steps > 0 ? 1 : -1);
}

void BannerNavigationBar::Navigate(int direction) {
    if (_banners.empty() || IsSingleButtonMode()) return;
    if (IsCarouselMode())
        return Scroll(direction, Round(direction < 0 ? _currentIndex - 1 : _currentIndex + 3));
    _currentIndex = Round(_currentIndex + direction);
    RefreshDisplay();
}

void BannerNavigationBar::HideSpare() const { _bannerButtons.back()->Owner()->SetActive(false); }

// The spare button comes in at one side. The button that leaves at the other side is the spare one from then on.
void BannerNavigationBar::Scroll(int direction, int newBanner) {
    // A second scroll during the first would take the button that is just leaving as its spare and
    // start from places halfway, so it is ignored.
    if (Tween::IsAnyActive(TWEEN_ID)) return;
    const auto side = static_cast<float>(direction);
    const auto spare = _bannerButtons.back();
    spare->Owner()->SetActive(true);
    // Starts one place outside the visible row. For a step to the right it stands at 2 and moves
    // to 1, while the others go from -1, 0, 1 to -2, -1, 0.
    spare->Owner()->SetLocalPosition({2 * side * _buttonSpacing, 0, 0});
    spare->Initialize(_banners[newBanner]);
    for (const auto& button : _bannerButtons) {
        const float to = button->Owner()->LocalPosition().X - side * _buttonSpacing;
        auto way = Tween::LocalMove(button->Owner(), Axis::X, to, 0.4f).SetId(TWEEN_ID);
        // Just one of the moves reports its end. By then the list has been rotated, so HideSpare
        // hides the button that left and not the one that came in.
        if (button == spare) way.OnComplete([this] { HideSpare(); });
    }
    // Brings the list back into the order on screen with the leaving button last. To the right, a,
    // b, c, spare becomes b, c, spare, a, and c at place 1 is the new middle.
    std::ranges::rotate(_bannerButtons,
                        direction < 0 ? _bannerButtons.end() - 1 : _bannerButtons.begin() + 1);
    _currentIndex = Round(_currentIndex + direction);
    RefreshDisplay();
}

}  // namespace ombrik
