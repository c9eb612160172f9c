#pragma once

struct Satisfaction;
class gameScene;

// Citizens who have something to say about the town, as far as it is quiet enough for that.
void offerAdvice(gameScene& town, const Satisfaction& satisfaction);

void tellTip(gameScene& town, int chara_id); // one of that citizen's for a town of this level
