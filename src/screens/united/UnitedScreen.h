// The room of the clan: founding one, and once there is one, the clan itself.
#pragma once
#include "kit/PhoneSizes.h"
#include "kit/Shown.h"
#include "platform/layout/Containers.h"
#include "platform/layout/Scroll.h"
#include "screens/united/FoundingPage.h"

class UnitedScreen : public Fluent<UnitedScreen> {
public:
    UnitedScreen() { name("United"); }

protected:
    void build() override;
    void resized() override;
    void translated() override { fill(); }
    void shown() override { follow(); }

private:
    static constexpr float WIDE = 1000;

    bool wide() const { return width() >= WIDE && !UiKit::is_flat_phone(); }
    void fill();
    void follow();

    static inline FoundingForm form_;                  // stays when the page is made anew, or all screens are
    bool was_wide_ = false, founded_ = false;
    Shown people_;
    Handle<Scroll> scroll_;
    Handle<Column> page_;
};
