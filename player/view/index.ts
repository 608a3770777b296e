export {
  type WebPlayerHandle,
  WebPlayerView,
  type WebPlayerViewProps,
} from "./web-player-view.tsx";
