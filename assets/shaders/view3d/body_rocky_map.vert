#include "body_rocky.vert"
