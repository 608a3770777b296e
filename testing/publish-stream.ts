import { inject } from "vitest";

const SIZE = { width: 320, height: 180 };
const POLL_MS = 50;

interface PublishedStream {
  /** The address for viewers. */
  address: string;
  /** Breaks the connections to those who watch now. */
  disconnect(): void;
  stop(): void;
}

/**
 * Publishes a red picture and a tone over WebRTC, to whoever asks for them. Only in a browser. Without
 * media there are only the connections.
 */
export function publishStream(name: string, hasMedia = true): PublishedStream {
  const folder = `${inject("mediaServer")}rtc/${name}`;
  const canvas = Object.assign(document.createElement("canvas"), SIZE);
  const pen = canvas.getContext("2d");
  const painting = setInterval(() => {
    if (!pen) return;
    // A picture that never changes is sent only once.
    pen.fillStyle = `rgb(255, ${Date.now() % 2}, 0)`;
    pen.fillRect(0, 0, SIZE.width, SIZE.height);
  }, 40);
  const audio = new AudioContext();
  const sound = audio.createMediaStreamDestination();
  const tone = audio.createOscillator();
  tone.connect(sound);
  tone.start();
  const tracks = [...canvas.captureStream(25).getTracks(), ...sound.stream.getTracks()];
  const stream = new MediaStream(tracks);
  let viewers: RTCPeerConnection[] = [];

  const answer = async (offer: RTCSessionDescriptionInit) => {
    const peer = new RTCPeerConnection();
    viewers.push(peer);
    await peer.setRemoteDescription({ type: "offer", sdp: offer.sdp });
    if (hasMedia) for (const track of tracks) peer.addTrack(track, stream);
    await peer.setLocalDescription(await peer.createAnswer());
    while (peer.iceGatheringState !== "complete")
      await new Promise((resolve) => setTimeout(resolve, POLL_MS));
    const body = JSON.stringify({ sdp: peer.localDescription?.sdp });
    await fetch(`${folder}/answer`, { method: "POST", body });
  };
  const polling = setInterval(async () => {
    const response = await fetch(`${folder}/offer`);
    if (response.status === 200) await answer(await response.json());
  }, POLL_MS);

  const disconnect = () => {
    for (const peer of viewers) peer.close();
    viewers = [];
  };
  return {
    address: `${folder}.sdp`,
    disconnect,
    stop() {
      clearInterval(polling);
      clearInterval(painting);
      disconnect();
      for (const track of tracks) track.stop();
      void audio.close();
    },
  };
}
