/** Shows what a lesson says that is about no single element. */
export const Mascot = ({ size }: { size: number }) => (
  <svg viewBox="0 0 60 60" width={size} height={size} role="img" aria-label="Mascot red hero">
    <circle cx="30" cy="30" r="30" fill="#2b2438" />
    <path d="M13 60c0-13 7-20 17-20s17 7 17 20z" fill="#c53a3a" />
    <path d="M23 41h14l-7 9z" fill="#f4c95d" />
    <rect x="14" y="11" width="32" height="31" rx="14" fill="#e0524f" />
    <path d="M14 22c8-4 24-4 32 0v8c-8-4-24-4-32 0z" fill="#8f2734" />
    <circle cx="23.500" cy="27" r="3.600" fill="#fff" />
    <circle cx="36.500" cy="27" r="3.600" fill="#fff" />
    <path d="M25 35q5 4 10 0" fill="none" stroke="#5b1620" strokeWidth="2.400" strokeLinecap="round" />
  </svg>
);
