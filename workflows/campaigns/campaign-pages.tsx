import { CampaignPage } from "./campaign-page.tsx";
import { springFestival, valentinesDay } from "./campaigns.ts";

export const CNY = () => <CampaignPage key="cny" campaign={springFestival} />;
export const Valentine = () => <CampaignPage key="valentine" campaign={valentinesDay} />;
