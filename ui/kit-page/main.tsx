// Shows the kit without the rest of the application: /dashboard/ui/kit-page/ of the page server.
import { createRoot } from "react-dom/client";
import { startTexts } from "#i18n";
import "../theme.css";
import { KitPage } from "./kit-page.tsx";

startTexts();
const place = document.getElementById("root");
if (place) createRoot(place).render(<KitPage />);
