// What a conversation is made of: messages, entries of the watch log, and who is about to say something.
#pragma once
#include "screens/chat/PersonRow.h"

namespace ChatTime { Text clock(double t); }           // "23:41", of another day "09.04 23:41"

// One message. Those of one person follow each other under one face.
class ChatLine : public Fluent<ChatLine, HubKit::DrawnButton> {
public:
    ChatLine(const ChatMessage& message, bool follows);

protected:
    float content_width() override { return HubKit::u(160); }
    float content_height(float width) override;
    void draw(Canvas& canvas) override;

private:
    struct Measures { float face, text_room, head; };
    Measures measures(float width) const;
    void draw_head(Canvas& canvas, float x) const;

    ChatMessage message_;
    bool follows_, mine_;
    Text avatar_;
};

// An entry of the watch log. Those with a recorded voice can be heard.
class LogLine : public Fluent<LogLine, HubKit::GlassBox> {
public:
    explicit LogLine(const ChatMessage& message) : Fluent(8.0f), entry_(message.entry), t_(message.t) {}

protected:
    void build() override;

private:
    Sim::LogEntry entry_;
    double t_;
};

// Faces of those who are typing, and three dots that breathe.
class TypingLine : public Fluent<TypingLine> {
public:
    explicit TypingLine(const List& captains);

protected:
    float content_height(float) override { return std::round(HubKit::u(34)); }
    void draw(Canvas& canvas) override;
    void step(double dt) override;

private:
    List avatars_;
    Text names_;
    double time_ = 0, waited_ = 0;
};
